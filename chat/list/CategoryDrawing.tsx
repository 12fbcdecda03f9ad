// The drawings of the icons for chats' subjects, all on the same grid.
import { type ChatCategory, DEFAULT_CHAT_CATEGORY } from '../chatIds';

/**
 * Each value is the `d` of a single path, in which every `M` or `m` starts a new stroke, on the 24
 * by 24 grid that `CategoryIcon` sets. In `all`, for example, squares of 6 start at 4.5 and 13.5,
 * so they end at 10.5 and 19.5, with a gap of 3 and equal margins of 4.5. The `Record` type makes
 * the compiler demand a drawing for every subject that is added to `ChatCategory`.
 */
const drawings: Record<ChatCategory, string> = {
  all: 'M4.5 4.5h6v6h-6zM13.5 4.5h6v6h-6zM4.5 13.5h6v6h-6zM13.5 13.5h6v6h-6z',
  common: 'M20.5 11.5c0 4-3.8 7-8.5 7-1 0-2-.1-2.9-.4L4.5 20l1.2-4A6.6 6.6 0 0 1 3.5 11.5c0-4 3.8-7 8.5-7s8.5 3 8.5 7Z',
  education: 'M12 5 2.5 9.5 12 14l9.5-4.5L12 5ZM6.5 11.5V16c1.5 1.6 3.4 2.5 5.5 2.5s4-.9 5.5-2.5v-4.5M21.5 9.5V15',
  science: 'M9 3.5h6M10 3.5v6L4.8 18a1.7 1.7 0 0 0 1.5 2.5h11.4a1.7 1.7 0 0 0 1.5-2.5L14 9.5v-6M7.2 14.5h9.6',
  tech: 'M7 7h10v10H7zM10.5 10.5h3v3h-3zM9.5 3.5V7M14.5 3.5V7M9.5 17v3.5M14.5 17v3.5M3.5 9.5H7M3.5 14.5H7M17 9.5h3.5M17 14.5h3.5',
  coding: 'm8 7-5 5 5 5M16 7l5 5-5 5M13.5 5l-3 14',
  food: 'M7 3.5v17M4 3.5V8a3 3 0 0 0 6 0V3.5M17 13.5h-3V8c0-2.6 1.2-4.5 3-4.5v17',
  sport:
    'M20.5 12a8.5 8.5 0 1 1-17 0 8.5 8.5 0 0 1 17 0ZM3.5 12h17M12 3.5v17M6 6c2.7 3.4 2.7 8.6 0 12M18 6c-2.7 3.4-2.7 8.6 0 12',
  health:
    'M12 20s-8.5-4.7-8.5-10.5a4.5 4.5 0 0 1 8.5-2 4.5 4.5 0 0 1 8.5 2C20.5 15.3 12 20 12 20ZM7 12h2.5l1.5-2.5 2 4 1.2-1.5H17',
  psychology:
    'M15.5 20.5v-3h2a1.5 1.5 0 0 0 1.5-1.5v-2.5l1.5-.7-1.7-3.3A7.3 7.3 0 0 0 4 10.5c0 2.6 1.2 4.3 3 5.7v4.3M9.3 9.5a2.3 2.3 0 1 1 3.4 2l-1.1.9v1M11.6 15.8h.01',
  music: 'M9 18V5.5l10-2V16M9 18a2.5 2.5 0 1 1-5 0 2.5 2.5 0 0 1 5 0ZM19 16a2.5 2.5 0 1 1-5 0 2.5 2.5 0 0 1 5 0Z',
  art: 'M12 3.5a8.5 8.5 0 1 0 0 17c1.3 0 2-.8 2-1.8 0-1.5-1.2-1.7-1.2-2.9 0-.9.8-1.6 1.9-1.6H17a3.5 3.5 0 0 0 3.5-3.5c0-4-3.8-7.2-8.5-7.2ZM7.5 12h.01M9 8h.01M13.5 7h.01M17 9.5h.01',
  humor: 'M20.5 12a8.5 8.5 0 1 1-17 0 8.5 8.5 0 0 1 17 0ZM8.2 14a4.2 4.2 0 0 0 7.6 0M9 9.5h.01M15 9.5h.01',
  game: 'M7.5 7h9a5 5 0 0 1 5 4.5l.4 4a2.4 2.4 0 0 1-4.3 1.7L16 15H8l-1.6 2.2a2.4 2.4 0 0 1-4.3-1.7l.4-4A5 5 0 0 1 7.5 7ZM8 9.5v3M6.5 11h3M15 10h.01M17.5 12h.01',
  travel: 'M12 20.5s7-5.7 7-11a7 7 0 1 0-14 0c0 5.3 7 11 7 11ZM14.5 9.5a2.5 2.5 0 1 1-5 0 2.5 2.5 0 0 1 5 0Z',
  script: 'M4 10h16v9.5H4zM4 10l-.7-3.3L19 3.5l.7 3.3L4 10M8.5 5.7l2 2.9M13.5 4.7l2 2.9',
  business: 'M3.5 8h17v11.5h-17zM9 8V5.5a1 1 0 0 1 1-1h4a1 1 0 0 1 1 1V8M3.5 13h17',
  foreign_languages:
    'M3.5 6.5h9M8 4v2.5M10.5 6.5c-.5 4-3.5 7-6.5 8M5.5 9.5c1 2.3 3 4.2 5.5 5M11.8 20.5l4.4-10 4.3 10M13.3 17.2h5.7',
};

/**
 * Looks at own keys only. With `in`, a subject named 'constructor' would count as known through
 * the prototype, and a function would end up as the path.
 */
const isChatCategory = (category: string): category is ChatCategory => Object.hasOwn(drawings, category);

/** Draws the subject's icon, or the icon of the default subject if this client doesn't know the subject. */
export default function CategoryDrawing({ category }: { category: string }) {
  // 'music' finds its own drawing, while a subject without an entry here gets the default one. The
  // path has no `svg` of its own and must be rendered inside one.
  return <path d={drawings[isChatCategory(category) ? category : DEFAULT_CHAT_CATEGORY]} />;
}
