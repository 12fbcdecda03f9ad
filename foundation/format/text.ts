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
 * Returns only the number of requests that are left, as text. Includes those from purchased packages in markets where we
 * sell packages.
 */
export function formatRequestsLeft(answersCount?: number | null, extraCount?: number | null): string | undefined {
  if (answersCount == null) return undefined;
  const total = appConfig.IS_INTERNATIONAL ? answersCount : answersCount + (extraCount ?? 0);
  return total.toLocaleString('ru-RU');
}

export function truncateText(text: string, maxLength: number): string {
  return text.length <= maxLength ? text : `${text.slice(0, maxLength)}...`;
}
