/*
 * Takes the token from the query and hands it to the screen that shows the chat, below the sign-up
 * header.
 */
import { Navigate, useSearchParams } from 'react-router';
import { FreeChatSignUpHeader } from '~/account/auth/signUp/FreeChatSignUpHeader';
import { TOKEN_PARAM } from '~/foundation/config/queryKeys';
import { HEADER_HEIGHT, PageLayout } from '~/frame/layout/PageLayout';
import { SharedChatScreen } from '~/visitors/SharedChatScreen';

/** Shows a shared chat to everybody who has its link. */
export default function SharePage() {
  const token = useSearchParams()[0].get(TOKEN_PARAM);
  // Covers a missing and an empty token. `replace` keeps Back from returning here and redirecting
  // again.
  if (!token) return <Navigate to="/404" replace />;
  return (
    <PageLayout header={<FreeChatSignUpHeader height={HEADER_HEIGHT} maxWidth={850} />}>
      <SharedChatScreen token={token} />
    </PageLayout>
  );
}
