import { Navigate, useParams } from 'react-router';
import { TOKEN_PARAM } from '~/foundation/config/queryKeys';

/** Opens a shared chat from its short address, which users send each other. */
export default function ShareLinkPage() {
  const { token = '' } = useParams();
  return <Navigate to={`/share?${new URLSearchParams({ [TOKEN_PARAM]: token })}`} replace />;
}
