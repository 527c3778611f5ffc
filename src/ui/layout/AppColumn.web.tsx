import type { CSSProperties, ReactNode } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { useAppDimensions } from './appDimensions';

/** Centres the app in a wide window. The elements are the same at every width, so that resizing remounts nothing. */
export function AppColumn({ children }: { children: ReactNode }) {
  const { theme } = useUnistyles();
  const { width, sideMargin } = useAppDimensions();
  const column: CSSProperties = {
    width,
    alignSelf: 'center',
    // Clips what slides in, and makes `position: fixed` (sheets and their backdrop) refer to the column.
    contain: 'paint',
    boxShadow: `0 0 0 1px ${theme.colors.border}`,
  };
  return (
    <div data-testid="app.column" style={sideMargin > 0 ? { ...FILL, ...column } : FILL}>
      {children}
    </div>
  );
}

const FILL: CSSProperties = { display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0 };
