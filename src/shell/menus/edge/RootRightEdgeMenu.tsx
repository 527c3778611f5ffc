import { useSettingsDrawer } from '@/frame/menus/settingsDrawer';
import { useTranslation } from '@/ui/language';
import { RightEdgeMenu } from './RightEdgeMenu';
import { DEFAULT_RIGHT_EDGE_MENU_ACTIONS } from './rightEdgeActions';

/** The app's shortcuts. One is offered once it has a line in `shortcuts`. */
export function RootRightEdgeMenu({ pathname }: { pathname: string }) {
  const { t } = useTranslation();
  const { openSettingsDrawer } = useSettingsDrawer();
  const shortcuts = new Map([
    ['settings', { label: t('menu.settings', 'Settings'), run: openSettingsDrawer }],
  ]);
  const actions = DEFAULT_RIGHT_EDGE_MENU_ACTIONS.flatMap((action) => {
    const shortcut = shortcuts.get(action.id);
    return shortcut ? { ...action, label: shortcut.label } : [];
  });
  return (
    <RightEdgeMenu
      // Every screen begins with the drawer closed.
      key={pathname}
      actions={actions}
      onSelect={({ id }) => {
        shortcuts.get(id)?.run();
        return shortcuts.has(id);
      }}
    />
  );
}
