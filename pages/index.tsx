import { FullWindowSpinner } from '~/foundation/shell/FullWindowSpinner';

/** The start page only shows a spinner, because `AuthGuard` sends everybody to another page. */
export default FullWindowSpinner;
