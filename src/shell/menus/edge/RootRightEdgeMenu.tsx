import { useSettingsDrawer } from '@/frame/menus/settingsDrawer';
import { openSupport } from '@/frame/routes/openSupport';
import { useTranslation } from '@/ui/language';
import { RightEdgeMenu } from './RightEdgeMenu';
import {
  DEFAULT_RIGHT_EDGE_MENU_ACTIONS,
  type RightEdgeMenuAction,
  ROOT_RIGHT_EDGE_MENU_ACTIONS,
} from './rightEdgeActions';
import { useChatShortcut } from './useChatShortcut';
import { useAirdropShortcut, useTasksShortcut } from './useSeasonShortcuts';

type Shortcut = Partial<RightEdgeMenuAction> & { run(): void };

/** The app's shortcuts. One is offered once it has a line in `shortcuts`. */
export function RootRightEdgeMenu({ pathname }: { pathname: string }) {
  const { t } = useTranslation();
  const { openSettingsDrawer } = useSettingsDrawer();
  const chat = useChatShortcut();
  const tasks = useTasksShortcut();
  const airdrop = useAirdropShortcut();
  const shortcuts = new Map<string, Shortcut>([
    [
      'support',
      {
        label: t('menu.support', 'Support'),
        accessibilityLabel: t('menu.openSupport', 'Open support'),
        run: openSupport,
      },
    ],
    ...(chat ? [['chat', chat] as const] : []),
    ['tasks', tasks],
    ['settings', { label: t('menu.settings', 'Settings'), run: openSettingsDrawer }],
    ...(airdrop ? [['airdrop', airdrop] as const] : []),
  ]);
  const all = [...ROOT_RIGHT_EDGE_MENU_ACTIONS, ...DEFAULT_RIGHT_EDGE_MENU_ACTIONS];
  const actions = all.flatMap((action) => {
    const shortcut = shortcuts.get(action.id);
    return shortcut ? { ...action, ...shortcut } : [];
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
