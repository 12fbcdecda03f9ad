import { useEffect, useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { FreeChatSignUpHeader } from '~/account/auth/signUp/FreeChatSignUpHeader';
import GoogleOneTap from '~/account/auth/social/GoogleOneTap';
import { checkSignedOut } from '~/foundation/api/userApi';
import { CHAT_ROUTE, IMAGE_CHAT_ID, VIDEO_CHAT_ID } from '~/foundation/config/appConstants';
import { CHAT_ID_PARAM, IMAGE_MODE, MODE_PARAM, VIDEO_MODE } from '~/foundation/config/queryKeys';
import { tokenStore } from '~/foundation/http/tokenStore';
import { useUrlVariant } from '~/foundation/shell/address/urlVariant';
import { useUtmParams } from '~/foundation/shell/analytics/utmParams';
import { FullWindowSpinner } from '~/foundation/shell/FullWindowSpinner';
import { useLanguage } from '~/foundation/shell/language';
import { PageHead } from '~/foundation/ui/PageHead';
import { HEADER_HEIGHT, PageLayout } from '~/frame/layout/PageLayout';
import { FreeChatScreen } from '~/visitors/FreeChatScreen';

/**
 * Returns the address at which a signed-in user finds what the open tab of the free chat offers: chats, pictures or
 * films.
 */
function fullChatAddressFor(mode: string | null): string {
  if (mode === IMAGE_MODE) return `${CHAT_ROUTE}?${CHAT_ID_PARAM}=${IMAGE_CHAT_ID}`;
  if (mode === VIDEO_MODE) return `${CHAT_ROUTE}?${CHAT_ID_PARAM}=${VIDEO_CHAT_ID}`;
  return CHAT_ROUTE;
}

async function checkSignedIn(): Promise<boolean> {
  const token = await tokenStore.getToken();
  if (!token) return false;
  if (!(await checkSignedOut())) return true;
  await tokenStore.clearTokens(token);
  return false;
}

/**
 * Redirects signed-in users to the chat page. Returns true for visitors, and for everybody if another site shows this
 * page in a frame. Returns false until that is known.
 */
function useIsVisitorOrRedirect(): boolean {
  const mode = useSearchParams()[0].get(MODE_PARAM);
  const { isIframe } = useUrlVariant();
  const navigate = useNavigate();
  const [isVisitor, setIsVisitor] = useState(isIframe);

  useEffect(() => {
    // A visitor isn't redirected after they have signed up in another browser tab, because the answers of the free chat
    // are stored nowhere else.
    if (isIframe || isVisitor) return;
    checkSignedIn().then((isUser) => {
      if (isUser) navigate(fullChatAddressFor(mode), { replace: true });
      else setIsVisitor(true);
    });
  }, [isIframe, isVisitor, mode, navigate]);

  return isVisitor;
}

/** The page on which visitors try the AI models without an account. */
export default function FreeChatPage() {
  const { t } = useLanguage();
  const { isIframe } = useUrlVariant();
  const { utmSource } = useUtmParams();

  if (!useIsVisitorOrRedirect()) return <FullWindowSpinner />;
  return (
    <>
      <PageHead
        title={t('chat:free_chat_title')}
        previewTitle="Чат - Tavrin"
        description={t('chat:free_chat_description')}
      />
      <PageLayout isVisibleNewsSidebar header={<FreeChatSignUpHeader height={HEADER_HEIGHT} maxWidth={850} />}>
        <FreeChatScreen />
      </PageLayout>
      {!isIframe && <GoogleOneTap utmSource={utmSource} />}
    </>
  );
}
