// Runs very simple Python programs: assignments, arithmetic and `print`. Refuses everything else instead of guessing.

/** A bigint stands for Python's `int`, and a number for its `float`. */
type Value = bigint | number | string;

/** Thrown if a program needs a real Python interpreter. */
export class UnsupportedPythonError extends Error {}

const LONGEST_TEXT = 10_000;
const LARGEST_POWER = 1000n;
/**
 * Limits the operands of whole-number arithmetic, not its results. It stays below the largest
 * float, about 1.8e308, so `/` never converts an operand to Infinity.
 */
const LARGEST_WHOLE = 10n ** 300n;

/**
 * Sticky, so each match must start exactly where the last one ended, and an unknown character
 * fails instead of being skipped. The order counts: `f'…'` is tried before names, and `**` before
 * `*`. The lookahead after a number keeps `1e5` from being read as `1` and the name `e5`.
 */
const TOKEN =
  /\s*(?:(?<number>\d[\d_]*(?:\.\d+)?)(?![\w.])|(?<text>f?(?:"(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'))|(?<name>[A-Za-z_]\w*)|(?<sign>\*\*|\/\/|[-+*/%(),]))/y;

interface Token {
  kind: 'number' | 'text' | 'name' | 'sign';
  text: string;
}

function tokensOf(source: string): Token[] {
  const tokens: Token[] = [];
  // `TOKEN` keeps its position between calls, so each call must reset it. Nested calls for
  // f-strings do no harm, because a source is split completely before its values are read.
  TOKEN.lastIndex = 0;
  while (/^\s*[^\s#]/.test(source.slice(TOKEN.lastIndex))) {
    const groups = TOKEN.exec(source)?.groups;
    if (!groups) throw new UnsupportedPythonError();
    const [kind, text] = Object.entries(groups).find(([, value]) => value !== undefined) as [Token['kind'], string];
    tokens.push({ kind, text });
  }
  return tokens;
}

function readEscapes(text: string): string {
  const escapes: Record<string, string> = { n: '\n', t: '\t', '\\': '\\', "'": "'", '"': '"' };
  return text.replace(/\\(.)/g, (_, character: string) => {
    const meant = escapes[character];
    if (meant === undefined) throw new UnsupportedPythonError();
    return meant;
  });
}

function limit(text: string): string {
  if (text.length > LONGEST_TEXT) throw new UnsupportedPythonError();
  return text;
}

function show(value: Value): string {
  if (typeof value !== 'number') return String(value);
  if (!Number.isFinite(value)) throw new UnsupportedPythonError();
  // Python writes floats of this size with an exponent, in another form than JavaScript. Zero is
  // exempt. Whole floats keep one decimal, so 4 / 2 prints 2.0.
  if (value !== 0 && (Math.abs(value) >= 1e16 || Math.abs(value) < 1e-4)) throw new UnsupportedPythonError();
  return Number.isInteger(value) ? value.toFixed(1) : String(value);
}

/**
 * BigInt division cuts towards zero, but Python rounds down. For -7 // 2 the quotient is -3 with a
 * remainder, and the signs differ, so the result is -4.
 */
function divideDown(left: bigint, right: bigint): bigint {
  const quotient = left / right;
  return left % right !== 0n && left < 0n !== right < 0n ? quotient - 1n : quotient;
}

function calculateWhole(sign: string, left: bigint, right: bigint): Value {
  const isTooLarge = [left, right].some((value) => value > LARGEST_WHOLE || value < -LARGEST_WHOLE);
  if (isTooLarge || (['/', '//', '%'].includes(sign) && right === 0n)) throw new UnsupportedPythonError();
  if (sign === '+') return left + right;
  if (sign === '-') return left - right;
  if (sign === '*') return left * right;
  if (sign === '/') return Number(left) / Number(right);
  if (sign === '//') return divideDown(left, right);
  // The result takes the sign of the divisor, as in Python: -7 % 2 is -7 - 2 * -4 = 1.
  if (sign === '%') return left - right * divideDown(left, right);
  if (right < 0n || right > LARGEST_POWER) throw new UnsupportedPythonError();
  return left ** right;
}

function calculate(sign: string, left: Value, right: Value): Value {
  if (typeof left === 'string' || typeof right === 'string') {
    if (sign === '+' && typeof left === typeof right) return limit(`${left}${right}`);
    if (sign === '*' && typeof left === 'string' && typeof right === 'bigint') {
      // Checked before the text is built: 'ab' * 6000 would have 12,000 characters, so it throws.
      // A negative count gives an empty text, as in Python.
      if (right * BigInt(left.length) > LONGEST_TEXT) throw new UnsupportedPythonError();
      return left.repeat(Math.max(0, Number(right)));
    }
    throw new UnsupportedPythonError();
  }
  if (typeof left === 'bigint' && typeof right === 'bigint') return calculateWhole(sign, left, right);
  const [a, b] = [Number(left), Number(right)];
  if (sign === '+') return a + b;
  if (sign === '-') return a - b;
  if (sign === '*') return a * b;
  if (sign === '/' && b !== 0) return a / b;
  // For floats, `//`, `%` and powers of negative numbers are refused, because Python has special rules for them.
  if (sign === '**' && a >= 0) return a ** b;
  throw new UnsupportedPythonError();
}

/** The operators by precedence, the lowest first. */
const LEVELS = [
  ['+', '-'],
  ['*', '/', '//', '%'],
];

/**
 * Calculates while it reads, without building a syntax tree. All methods share `position`, which
 * only moves forward, so a reader serves one source once.
 */
class Reader {
  private position = 0;

  constructor(
    private readonly tokens: Token[],
    private readonly names: Map<string, Value>,
  ) {}

  private take(...signs: string[]): string | undefined {
    const token = this.tokens[this.position];
    if (token?.kind !== 'sign' || !signs.includes(token.text)) return undefined;
    this.position += 1;
    return token.text;
  }

  /** Reads values that are separated by commas, up to the last token. */
  all(): Value[] {
    if (this.tokens.length === 0) return [];
    const values = [this.expression()];
    while (this.take(',')) values.push(this.expression());
    // Leftover tokens mean that the source isn't one list of values. For `print(1) + (2)`,
    // `runPython` passes on `1) + (2`, and reading stops here at the `)`.
    if (this.position < this.tokens.length) throw new UnsupportedPythonError();
    return values;
  }

  /**
   * Each level reads its operands from the next one, so `*` is calculated before `+`. The loop
   * groups from the left: 10 - 3 - 2 becomes 7, then 5.
   */
  private expression(level = 0): Value {
    const signs = LEVELS[level];
    if (!signs) return this.signed();
    let value = this.expression(level + 1);
    for (let sign = this.take(...signs); sign; sign = this.take(...signs)) {
      value = calculate(sign, value, this.expression(level + 1));
    }
    return value;
  }

  /**
   * The minus applies after the power, so -2 ** 2 is -4. The exponent is read by `signed` again,
   * which allows a minus there and groups from the right: 2 ** 3 ** 2 is 2 ** 9 = 512.
   */
  private signed(): Value {
    if (this.take('-')) return calculate('-', 0n, this.signed());
    const base = this.single();
    return this.take('**') ? calculate('**', base, this.signed()) : base;
  }

  private single(): Value {
    if (this.take('(')) {
      const value = this.expression();
      if (!this.take(')')) throw new UnsupportedPythonError();
      return value;
    }
    const token = this.tokens[this.position];
    this.position += 1;
    if (token?.kind === 'number') {
      const digits = token.text.replaceAll('_', '');
      return digits.includes('.') ? Number(digits) : BigInt(digits);
    }
    if (token?.kind === 'text') return this.text(token.text);
    const value = token?.kind === 'name' ? this.names.get(token.text) : undefined;
    if (value === undefined) throw new UnsupportedPythonError();
    return value;
  }

  private text(literal: string): string {
    if (!literal.startsWith('f')) return readEscapes(literal.slice(1, -1));
    const content = readEscapes(literal.slice(2, -1));
    const text = content.replace(/\{([^{}:]+)(?::([^{}]*))?\}/g, (_, source: string, format?: string) => {
      // A new reader has its own position but knows the same variables. `{a, b}` gives two values,
      // so it throws.
      const [value, ...more] = new Reader(tokensOf(source), this.names).all();
      if (value === undefined || more.length > 0) throw new UnsupportedPythonError();
      return format ? formatNumber(value, format) : show(value);
    });
    // After the placeholders are replaced, a brace in the text comes from an unsupported placeholder or from a value.
    // This code can't tell which, so it refuses both.
    if (/[{}]/.test(text)) throw new UnsupportedPythonError();
    return limit(text);
  }
}

/** Formats a value with "," between the thousands, with a fixed number of decimals such as ".2f", or with both. */
function formatNumber(value: Value, format: string): string {
  const [, comma, digits] = /^(,?)(?:\.(\d)f)?$/.exec(format) ?? [];
  if (comma === undefined || typeof value === 'string') throw new UnsupportedPythonError();
  // With "," alone, a float would lose its decimals below, so it is refused.
  if (digits === undefined && typeof value === 'number') throw new UnsupportedPythonError();
  // 1234567.891 with ",.2f" gives 1,234,567.89. Ties go to the even digit, so 2.5 with ".0f" gives
  // 2.
  return new Intl.NumberFormat('en', {
    minimumFractionDigits: Number(digits ?? 0),
    maximumFractionDigits: Number(digits ?? 0),
    useGrouping: comma === ',',
    roundingMode: 'halfEven',
  }).format(value);
}

/** Returns what a simple Python program prints. Throws if the program needs a real interpreter. */
export function runPython(program: string): { stdout: string; stderr: string } {
  const names = new Map<string, Value>();
  const lines: string[] = [];
  for (const line of program.split('\n')) {
    if (/^\s*(#.*)?$/.test(line)) continue;
    // Matches only from the first column, so indented code throws. The lookahead keeps `x == 1`
    // from counting as an assignment.
    const [, name, assigned] = /^([A-Za-z_]\w*)\s*=(?!=)(.*)$/.exec(line) ?? [];
    const printed = /^print\((.*)\)\s*(?:#.*)?$/.exec(line)?.[1];
    const source = assigned ?? printed;
    if (source === undefined) throw new UnsupportedPythonError();
    const values = new Reader(tokensOf(source), names).all();
    const [value] = values;
    // `print()` has no values and adds an empty line. An assignment needs exactly one value, so `a
    // = 1, 2` throws.
    if (printed !== undefined) lines.push(limit(values.map(show).join(' ')));
    else if (name && value !== undefined && values.length === 1) names.set(name, value);
    else throw new UnsupportedPythonError();
  }
  return { stdout: lines.join('\n'), stderr: '' };
}
