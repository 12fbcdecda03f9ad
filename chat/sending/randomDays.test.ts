// Whatever happens on a day: nobody pays twice for an answer, and no question is lost. `DAY=17` lives one day again and
// tells what happened, `DAYS=5000` lives so many, `FROM=700001` begins with that one.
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
