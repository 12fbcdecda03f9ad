// Arabic, Persian, Hindi and Bengali keyboards type their own digits. Text that we count with or compare needs ASCII
// digits.
const FOREIGN_DIGIT = /[٠-٩۰-۹०-९০-৯]/g;
const FOREIGN_ZEROS = '٠۰०০';

function asciiDigitOf(digit: string): string {
  const values = Array.from(FOREIGN_ZEROS, (zero) => digit.charCodeAt(0) - zero.charCodeAt(0));
  return String(values.find((value) => value >= 0 && value <= 9));
}

/** Replaces the digits of other scripts, such as Arabic ones, with 0 to 9. */
export const toAsciiDigits = (text: string): string => text.replace(FOREIGN_DIGIT, asciiDigitOf);
