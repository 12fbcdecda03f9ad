// The settings that a user's record can contain.
import { z } from 'zod';

const temperature = (highest: number) => z.number().min(0).max(highest);

/** The schema of a request that changes some of the settings. */
export const settingsChange = z
  .strictObject({
    codeBlockStyle: z.enum(['auto', 'dark', 'light']),
    maxContextLength: z.number().int().positive(),
    isStreamingActive: z.boolean(),
    isPotentialQuestionsActive: z.boolean(),
    isAllowedToShowCategory: z.boolean(),
    isShowContextLengthInfo: z.boolean(),
    isParsedLinks: z.boolean(),
    isSortedModels: z.boolean(),

    openaiTemperature: temperature(2),
    claudeTemperature: temperature(1),
    geminiTemperature: temperature(2),
    perplexityTemperature: temperature(1.95),
    grokTemperature: temperature(2),
    deepseekTemperature: temperature(2),
    qwenTemperature: temperature(2),

    imageAspectRatio: z.enum(['16:9', '9:16', '1:1', 'auto']),
    isPhotoAllowedToSendToBot: z.boolean(),

    videoAspectRatio: z.enum(['16:9', '9:16', '1:1']),
    // The film's model decides which of the next two settings is used (`filmSettingsFor` in media/video/orderFilm.ts).
    // settings/VideoSettingsSection.tsx offers both.
    videoDuration: z.enum(['5', '10']),
    soraVideoDuration: z.enum(['4', '8', '12']),
    videoCameraControl: z.enum(['down_back', 'forward_up', 'left_turn_forward', 'right_turn_forward']).nullable(),
    seedanceCameraFixed: z.boolean(),
    isVideoAllowedToSendToBot: z.boolean(),

    onboardingGoals: z.array(z.string()),
    onboardingExperience: z.string(),
    onboardingResponseLength: z.string(),
    onboardingStyle: z.string(),
    onboardingAboutUser: z.string().max(1500),
    onboardingCustomInstructions: z.string().max(1500),
  })
  .partial();
