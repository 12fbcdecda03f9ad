import type { ComponentType, ReactNode } from 'react';
import { Link } from 'react-router';
import type { IconProps } from '~/foundation/ui/icons/LineIcon';
import styles from './menu.module.css';

interface MenuRowProps {
  Icon: ComponentType<IconProps>;
  testId: string;
  children: ReactNode;
  /** A row has one of three targets: a page of ours (`to`), another site (`href`) or an action (`onClick`). */
  to?: string;
  href?: string;
  onClick?: () => void;
  isInGroup?: boolean;
}

/** A row of the user menu. */
export function MenuRow({ Icon, testId, children, to, href, onClick, isInGroup }: MenuRowProps) {
  const row = {
    role: 'menuitem',
    tabIndex: -1,
    className: styles.item,
    'data-in-group': isInGroup || undefined,
    'data-test-id': `burger_menu_header_item_${testId}`,
  };
  const content = (
    <>
      <Icon size="16px" />
      {children}
    </>
  );
  if (to) {
    return (
      <Link {...row} to={to}>
        {content}
      </Link>
    );
  }
  if (href) {
    return (
      <a {...row} href={href} target="_blank" rel="noopener">
        {content}
      </a>
    );
  }
  return (
    <button type="button" {...row} onClick={onClick}>
      {content}
    </button>
  );
}
