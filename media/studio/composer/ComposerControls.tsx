// The controls below the text field: mode, aspect ratio, number of pictures and settings.
import { useLanguage } from '~/foundation/shell/language';
import { focusWritingField } from '~/foundation/ui/controls/dialogFocus';
import { HoverMenu } from '~/foundation/ui/controls/HoverMenu';
import { IconButton } from '~/foundation/ui/controls/IconButton';
import { CloseIcon } from '~/foundation/ui/icons/CloseIcon';
import { SettingsGearIcon } from '~/foundation/ui/icons/SettingsGearIcon';
import { SparkleIcon } from '~/foundation/ui/icons/SparkleIcon';
import { QuantityStepper } from '~/media/QuantityStepper';
import { aspectRatioOptions } from '~/settings/aspectRatios';
import { setPictureQuantity, usePictureQuantity } from '~/settings/pictureQuantity';
import { chooseAspectRatio, useAspectRatioOption } from './aspectRatioChoice';
import styles from './ComposerControls.module.css';
import { GenerationModeList } from './GenerationModeList';
import { type GenerationMode, modeConfigs } from './generationModes';
import { draftOptionsStore, setGenerationMode } from './studioDraft';

interface ComposerControlsProps {
  /**
   * The compact row leaves out the aspect ratio and the number of pictures, and its actions button
   * calls onOpenActions instead of opening a menu in place.
   */
  isCompact: boolean;
  hasSeveralModels: boolean;
  /**
   * Called from the hover menu, so not in the compact row. Leaving a mode doesn't pass through
   * here either: the chip clears it in the draft itself.
   */
  onSelectMode: (mode: GenerationMode) => void;
  onOpenActions: () => void;
  onOpenSettings: () => void;
}

/** Shows the buttons below the studio's text field, such as those for the mode and the settings. */
export function ComposerControls(props: ComposerControlsProps) {
  const { isCompact, hasSeveralModels, onSelectMode, onOpenActions, onOpenSettings } = props;
  const { t } = useLanguage();
  // Decides what comes first in the row. A set mode shows its chip, and no mode shows the actions,
  // as a button or a menu depending on isCompact. While the chip is there, the user has to cancel
  // it before this row offers other modes.
  const mode = draftOptionsStore((draft) => draft.mode);
  return (
    <div className={styles.controls}>
      {mode && <ModeChip mode={mode} />}
      {!mode && isCompact && (
        <IconButton
          size={40}
          className={styles.control}
          label={t('common:actions')}
          aria-haspopup="dialog"
          onClick={onOpenActions}
        >
          <SparkleIcon size="22px" color="currentColor" />
        </IconButton>
      )}
      {!mode && !isCompact && (
        <HoverMenu
          label={t('common:actions')}
          trigger={
            <>
              <SparkleIcon size="18px" color="currentColor" />
              {t('common:actions')}
            </>
          }
          triggerClassName={styles.control}
          listClassName={styles.actions}
          align="end"
          ignoresHover
        >
          <GenerationModeList onModeSelect={onSelectMode} />
        </HoverMenu>
      )}
      {!isCompact && <ShapeAndNumber mode={mode} hasSeveralModels={hasSeveralModels} />}
      <IconButton
        size={40}
        className={styles.control}
        label={t('common:settings')}
        aria-haspopup="dialog"
        onClick={onOpenSettings}
      >
        <SettingsGearIcon size="20px" color="currentColor" />
      </IconButton>
    </div>
  );
}

/**
 * Names the active mode and lets the user leave it. Cancelling sets the mode to null, which puts
 * the actions back in the chip's place. The label of the button includes the mode, so that it
 * tells what is cancelled and not just "cancel".
 */
function ModeChip({ mode }: { mode: GenerationMode }) {
  const { t } = useLanguage();
  // The lookup needs a real mode, so the caller must not render the chip while the mode is null.
  const label = t(modeConfigs[mode].label);
  return (
    <span className={styles.chip}>
      <span>{label}</span>
      <IconButton size={36} label={`${t('chat:cancel')}: ${label}`} onClick={() => setGenerationMode(null)}>
        <CloseIcon size="14px" color="currentColor" />
      </IconButton>
    </span>
  );
}

/**
 * Returns a fragment, so the two controls become direct children of the row's container and are
 * laid out beside the other buttons.
 */
function ShapeAndNumber({ mode, hasSeveralModels }: { mode: GenerationMode | null; hasSeveralModels: boolean }) {
  const { t } = useLanguage();
  const quantity = usePictureQuantity();
  // The menu below marks the current option by comparing objects, not values. This must therefore
  // be an entry of aspectRatioOptions itself: a copy with the same value would leave no option
  // checked.
  const aspect = useAspectRatioOption();
  // All modes except "style" make one picture, in the aspect ratio of its photo, so there is nothing to choose.
  const isDisabled = mode !== null && mode !== 'style';
  // A disabled fieldset turns off the form controls inside it, so the menu needs no flag of its
  // own. The stepper stands outside and gets isDisabled as a prop. Several models don't count
  // towards isDisabled: they give the stepper a lockReason, and the aspect ratio can still be
  // chosen.
  return (
    <>
      <fieldset className={styles.aspect} disabled={isDisabled}>
        <HoverMenu
          label={`${t('common:aspect_ratio')}: ${aspect.value}`}
          trigger={
            <>
              <aspect.Icon size="20px" color="currentColor" />
              {aspect.value}
            </>
          }
          triggerClassName={styles.control}
          listClassName={styles.shapes}
          align="end"
          ignoresHover
        >
          {aspectRatioOptions.map((option) => (
            <button
              key={option.value}
              type="button"
              role="menuitemradio"
              aria-checked={option === aspect}
              className={styles.shape}
              onClick={({ currentTarget }) => {
                // Passes on the value alone. The trigger and the checked option change once
                // useAspectRatioOption returns the new choice, as this component keeps no state of
                // its own.
                chooseAspectRatio(option.value);
                // Takes the focus out of the menu after the choice, so that the user can go on
                // typing.
                focusWritingField(currentTarget);
              }}
            >
              <option.Icon size="20px" color="currentColor" />
              {option.value}
            </button>
          ))}
        </HoverMenu>
      </fieldset>
      <QuantityStepper
        quantity={quantity}
        isDisabled={isDisabled}
        onChange={setPictureQuantity}
        lockReason={hasSeveralModels ? t('common:multi_model_quantity_disabled') : undefined}
      />
    </>
  );
}
