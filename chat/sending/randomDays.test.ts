// Simulates random days of a user, and checks that they never pay twice for an answer and that no question is lost.
// `DAY=17` simulates only this day and prints what happens. `DAYS=5000` sets the number of days, `FROM=700001` the
// first one.
import { expect, test } from 'vitest';
import { simulateDay } from '../testing/days/day';

const { DAY, DAYS = '100', FROM = '1' } = process.env;
const seeds = DAY ? [Number(DAY)] : Array.from({ length: Number(DAYS) }, (_, index) => Number(FROM) + index);

test.each([
  ['in one chat after the other', {}],
  ['with several models at once', { hasPanes: true }],
  ['while the user also asks on another device', { hasOtherDevice: true }],
])(
  'nobody pays twice for an answer, and no question is lost: %s',
  async (_, habits) => {
    const failed: string[] = [];
    let firstStory = '';
    for (const seed of seeds) {
      const { story, faults } = await simulateDay(seed, habits);
      if (DAY) console.log(story.join('\n'));
      if (faults.length === 0) continue;
      failed.push(`day ${seed}: ${faults.join('; ')}`);
      firstStory ||= `What happened on day ${seed}:\n${story.join('\n')}\n`;
    }
    expect(failed, firstStory).toEqual([]);
  },
  600_000,
);
