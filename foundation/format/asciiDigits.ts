// Arabic, Persian, Hindi and Bengali keyboards have digits of their own. What is counted or compared is written in ours.
const FOREIGN_DIGIT = /[٠-٩۰-۹०-९০-৯]/g;
const FOREIGN_ZEROS = '٠۰०০';

function asciiDigitOf(digit: string): string {
  const values = Array.from(FOREIGN_ZEROS, (zero) => digit.charCodeAt(0) - zero.charCodeAt(0));
  return String(values.find((value) => value >= 0 && value <= 9));
}

export const toAsciiDigits = (text: string): string => text.replace(FOREIGN_DIGIT, asciiDigitOf);
