import TextareaAutosize, { type TextareaAutosizeProps } from 'react-textarea-autosize';
import styles from './AutoResizeTextarea.module.css';

type AutoResizeTextareaProps = TextareaAutosizeProps & { ref?: React.Ref<HTMLTextAreaElement> };

/** A text field that grows with its text, up to 14 lines or `maxRows`. */
export function AutoResizeTextarea({ className = '', ...others }: AutoResizeTextareaProps) {
  return <TextareaAutosize minRows={1} maxRows={14} {...others} className={`${styles.area} ${className}`} />;
}
