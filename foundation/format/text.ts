import { appConfig } from '~/foundation/config/appConfig';

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#039;',
};

export function escapeHtml(text: string): string {
  return text.replace(/[&<>"']/g, (character) => ENTITIES[character] ?? character);
}

/**
 * Returns the number of requests that the user has left, as text. In markets where we sell packages of requests, the
 * number includes the extra requests, which were bought or came from referrals.
 */
export function formatRequestsLeft(answersCount?: number | null, extraCount?: number | null): string | undefined {
  if (answersCount == null) return undefined;
  const total = appConfig.IS_INTERNATIONAL ? answersCount : answersCount + (extraCount ?? 0);
  return total.toLocaleString('ru-RU');
}

export function truncateText(text: string, maxLength: number): string {
  return text.length <= maxLength ? text : `${text.slice(0, maxLength)}...`;
}
