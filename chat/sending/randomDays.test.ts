// Whatever happens on a day: nobody pays twice, and nothing is lost. A day that fails is lived again by its number:
// DAY=17 npx vitest run randomDays. DAYS=5000 lives so many.
import { expect, test } from 'vitest';
import { liveDay } from './days/day';

const { DAY, DAYS = '200' } = process.env;

test('nobody pays twice for an answer, and no question is lost', async () => {
  const seeds = DAY ? [Number(DAY)] : Array.from({ length: Number(DAYS) }, (_, index) => index + 1);
  const failed: string[] = [];
  for (const seed of seeds) {
    const { story, faults } = await liveDay(seed);
    if (DAY) console.log(story.join('\n'));
    if (faults.length > 0) failed.push(`day ${seed}: ${faults.join('; ')}`);
  }
  expect(failed).toEqual([]);
}, 600_000);
