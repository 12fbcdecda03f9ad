/*
 * Lays out one temperature slider for each maker of text models, in two columns that come from a
 * constant table. The component keeps no state: each slider reads its saved value by the `name` in
 * its entry and saves a new one itself on release. A new entry therefore needs a `name` that is a
 * key of `UserSettings` ending in "Temperature".
 */
import { useLanguage } from '~/foundation/shell/language';
import { SettingRow } from './SettingRow';
import styles from './TemperatureSettings.module.css';
import { TemperatureSlider, type TemperatureSliderProps } from './TemperatureSlider';

/** The sliders in the two columns. */
const TEMPERATURES: TemperatureSliderProps[][] = [
  [
    { title: 'ChatGPT', maker: 'OpenAI', name: 'openaiTemperature', maximum: 2 },
    { title: 'Claude', maker: 'Anthropic', name: 'claudeTemperature', maximum: 1, tick: 0.5 },
    { title: 'Gemini', maker: 'Google', name: 'geminiTemperature', maximum: 2 },
  ],
  [
    { title: 'Perplexity', maker: 'Perplexity', name: 'perplexityTemperature', maximum: 1.95, tick: 0.975 },
    { title: 'Grok xAI', maker: 'xAI', name: 'grokTemperature', maximum: 2 },
    { title: 'DeepSeek', maker: 'DeepSeek', name: 'deepseekTemperature', maximum: 2 },
    { title: 'Qwen', maker: 'Alibaba Cloud', name: 'qwenTemperature', maximum: 2 },
  ],
];

/** Sliders for the temperature of the text models, one for each maker. */
export function TemperatureSettings() {
  const { t } = useLanguage();
  // The first slider's name is the key of its column, so no two columns may begin with the same
  // slider. A tick's place is its value divided by the maximum: 0.975 / 1.95 puts Perplexity's at
  // 0.5.
  return (
    <SettingRow title={t('common:model_temperature')} help={t('common:controls_creativity_responses')}>
      <div className={styles.columns}>
        {TEMPERATURES.map((column) => (
          <div key={column[0]?.name} className={styles.column}>
            {column.map((temperature) => (
              <TemperatureSlider key={temperature.name} {...temperature} />
            ))}
          </div>
        ))}
      </div>
    </SettingRow>
  );
}
