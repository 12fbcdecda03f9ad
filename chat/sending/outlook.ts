// Whether an answer may still come.
import { HttpError } from '~/foundation/http/httpError';
import type { QuestionUnderWay } from '../drafts/questionsUnderWay';

/** Counted from when the question left, or its answer last grew. Later than that nothing comes. */
const LONGEST_MS = { quick: 5 * 60_000, slow: 20 * 60_000 };
/** By then the service has a question that has left, unless it came with photos: those it keeps together with its answer. */
const STORED_AFTER_MS = 10_000;

/** Why there is no answer where the service has given no reason. */
export const brokenOff = () => new HttpError(500, undefined, false);

/** What a look at the service has shown. */
export type Sight = 'unseen' | 'unknown' | 'unanswered' | 'at work' | 'answered';

/** "good": there is a sign of it. "over": nobody needs to look again. */
export function outlookOf(
  { attached, kind = 'slow', sentAt = 0 }: QuestionUnderWay,
  sight: Sight,
  hasLine: boolean,
): 'good' | 'open' | 'over' {
  const age = Date.now() - sentAt;
  const isMissing = sight === 'unknown' && !attached?.pictures.length && age >= STORED_AFTER_MS;
  // Many photos may be on their way for long, and what the service has may still come while the line holds.
  const mayCome = hasLine && !isMissing;
  const isOver = (isMissing && !hasLine) || age >= LONGEST_MS[mayCome ? 'slow' : kind];
  if (isOver && sight !== 'unseen') return 'over';
  return sight === 'at work' || mayCome ? 'good' : 'open';
}
