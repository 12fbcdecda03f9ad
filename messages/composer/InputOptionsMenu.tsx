// The menu on the left side of the composer. Most of its actions appear only if the screen is too narrow to show them
// outside the menu.
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { HoverMenu } from '~/foundation/ui/controls/HoverMenu';
import { DotsVerticalIcon } from '~/foundation/ui/icons/DotsVerticalIcon';
import type { InputMenuItem } from '../chatViewProps';
import styles from './InputOptionsMenu.module.css';

/** Shows the composer's menu of further actions. */
export function InputOptionsMenu({ menuItems }: { menuItems: InputMenuItem[] }) {
  const { isIframe } = useUrlVariant();
  if (isIframe || menuItems.length === 0) return null;

  return (
    <HoverMenu
      label="Options"
      trigger={<DotsVerticalIcon color="currentColor" />}
      triggerClassName={styles.trigger}
      listClassName={styles.list}
      align="end"
    >
      {menuItems.map(({ title, icon, testId, onClick, isLoading }) => (
        <button
          key={title}
          type="button"
          role="menuitem"
          className={styles.item}
          data-test-id={testId}
          disabled={isLoading}
          onClick={onClick}
        >
          {icon}
          {title}
        </button>
      ))}
    </HoverMenu>
  );
}
