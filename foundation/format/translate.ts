// The text lookup as functions here receive it; foundation/shell/language provides it.
export type Translate = (key: string, values?: Record<string, string | number>) => string;
