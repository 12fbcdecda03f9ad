import { Navigate, useParams } from 'react-router';
import { TOKEN_PARAM } from '~/foundation/config/queryKeys';

/** The short address that people send each other. */
export default function ShareLinkPage() {
  const { token = '' } = useParams();
  return <Navigate to={`/share?${new URLSearchParams({ [TOKEN_PARAM]: token })}`} replace />;
}
