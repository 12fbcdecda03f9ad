// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { userStore } from '~/foundation/shell/user';
import { filmSettingsFor } from '~/media/video/orderFilm';
import { videoGenerationTimes } from '~/messages/progress/generationTimes';
import { settingsChange } from '~/service/account/settings';
import { filmOrderSchema } from '~/service/media/video';
import { VIDEO_MODELS } from '~/service/model/modelTables';

/**
 * Returns true if the service accepts this film length as a setting of the user, and the client then orders a film of
 * this length.
 */
function isSentWhenChosen(model: string, length: string): boolean {
  const choices = [{ videoDuration: length }, { soraVideoDuration: length }];
  const kept = choices.filter((choice) => settingsChange.safeParse(choice).success);
  userStore.setState({ user: { id: 1, settings: Object.assign({}, ...kept) } as never });
  return filmSettingsFor(model).duration === length;
}

test('each film length that a model offers can be chosen and ordered, and has an expected duration', () => {
  const gaps = VIDEO_MODELS.flatMap(({ id, cost }) => {
    const lengths = Object.keys(cost);
    return lengths.flatMap((length) => [
      ...(filmOrderSchema.shape.duration.safeParse(length).success ? [] : [`${id} can't be ordered for ${length} s`]),
      // If a model makes films of only one length, there is nothing to choose.
      ...(lengths.length === 1 || isSentWhenChosen(id, length) ? [] : [`${id} can't be chosen for ${length} s`]),
      ...(videoGenerationTimes[id]?.[length] ? [] : [`${id} has no time for ${length} s`]),
    ]);
  });
  // It isn't known how long these two models work on a film of 10 s. The client expects the same time as for 5 s.
  expect(gaps).toEqual(['kling-v1.6/pro has no time for 10 s', 'kling-o1/standard has no time for 10 s']);
});
