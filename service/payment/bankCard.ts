// The text "Bank card" in each language, for the button that pays with a new card. The client's texts don't contain it.
const NAMES: Record<string, string> = {
  ar: 'بطاقة مصرفية',
  az: 'Bank kartı',
  be: 'Банкаўская картка',
  bn: 'ব্যাংক কার্ড',
  de: 'Bankkarte',
  en: 'Bank card',
  es: 'Tarjeta bancaria',
  fr: 'Carte bancaire',
  hi: 'बैंक कार्ड',
  hy: 'Բանկային քարտ',
  id: 'Kartu bank',
  ka: 'საბანკო ბარათი',
  kk: 'Банк картасы',
  ky: 'Банк картасы',
  ms: 'Kad bank',
  pt: 'Cartão bancário',
  ro: 'Card bancar',
  ru: 'Банковская карта',
  tg: 'Корти бонкӣ',
  tk: 'Bank karty',
  uk: 'Банківська картка',
  uz: 'Bank kartasi',
};

/** Returns the words "Bank card" in this language. */
export const bankCardNameIn = (language: string): string => NAMES[language] ?? 'Bank card';
