import { Navigate, useParams } from 'react-router';
import { TOKEN_PARAM } from '~/foundation/config/queryKeys';

/** Leads from the short address of a shared chat, which users send each other, to the page that shows the chat. */
export default function ShareLinkPage() {
  const { token = '' } = useParams();
  return <Navigate to={`/share?${new URLSearchParams({ [TOKEN_PARAM]: token })}`} replace />;
}
