import { FullWindowSpinner } from '~/foundation/shell/FullWindowSpinner';

/** Never more than a spinner: the route guard sends everyone on from here. */
export default FullWindowSpinner;
