import { appConfig } from '~/foundation/config/appConfig';
import styles from './menu.module.css';

/** Shows the version of the phone app. */
export const VersionLabel = () => (
  <p className={styles.version}>
    v{appConfig.APP_VERSION_NAME} ({appConfig.APP_BUILD_NUMBER}) • {appConfig.APP_ENVIRONMENT}
  </p>
);
