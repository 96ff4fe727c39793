/**
 * Holds the fixed wording of a payslip in four languages and hands out the words and the locale
 * for one of them. The texts of an entry stand in the order of LANGUAGES, and payslipWords turns a
 * language into a place in that order. Keys that end in _minus or _plus name single deductions and
 * additions.
 */
const WORDS = {
  payslip: ['Payslip', 'वेतन पर्ची', 'Nómina', 'పే స్లిప్'],
  employee: ['Employee', 'कर्मचारी', 'Empleado', 'ఉద్యోగి'],
  number: ['Resource number', 'कर्मचारी संख्या', 'Número de empleado', 'ఉద్యోగి సంఖ్య'],
  designation: ['Job title', 'पद', 'Puesto', 'హోదా'],
  department: ['Department', 'विभाग', 'Departamento', 'విభాగం'],
  joined: ['Joined on', 'कार्यग्रहण तिथि', 'Fecha de alta', 'చేరిన తేదీ'],
  hours: ['Hours paid', 'भुगतान के घंटे', 'Horas pagadas', 'చెల్లించిన గంటలు'],
  bank: ['Bank', 'बैंक', 'Banco', 'బ్యాంకు'],
  account: ['Bank account', 'बैंक खाता', 'Cuenta bancaria', 'బ్యాంకు ఖాతా'],
  fund: ['Provident fund account', 'भविष्य निधि खाता', 'Cuenta del fondo de previsión', 'భవిష్య నిధి ఖాతా'],
  earnings: ['Earnings', 'आमदनी', 'Devengos', 'ఆదాయం'],
  deductions: ['Deductions', 'कटौतियाँ', 'Deducciones', 'కోతలు'],
  contributions: ['Employer contributions', 'नियोक्ता अंशदान', 'Aportaciones de la empresa', 'యాజమాన్య వాటాలు'],
  total: ['Total', 'कुल', 'Total', 'మొత్తం'],
  net: ['Net pay', 'शुद्ध वेतन', 'Líquido a percibir', 'నికర వేతనం'],
  TDS_minus: ['Tax deducted at source', 'स्रोत पर काटा गया कर', 'Retención de impuestos', 'మూలం వద్ద పన్ను కోత'],
  Adv_Lns_minus: ['Advances and loans', 'अग्रिम और ऋण', 'Anticipos y préstamos', 'అడ్వాన్సులు, రుణాలు'],
  O_Deds_minus: ['Other deductions', 'अन्य कटौतियाँ', 'Otras deducciones', 'ఇతర కోతలు'],
  Inc_Bon_plus: ['Incentive and bonus', 'प्रोत्साहन और बोनस', 'Incentivos y primas', 'ప్రోత్సాహకం, బోనస్'],
  Arrs_LEnc_plus: [
    'Arrears and leave encashment',
    'बकाया और अवकाश नकदीकरण',
    'Atrasos y vacaciones pagadas',
    'బకాయిలు, సెలవుల నగదు',
  ],
  O_Deds_plus: ['Deductions refunded', 'लौटाई गई कटौतियाँ', 'Deducciones devueltas', 'తిరిగి ఇచ్చిన కోతలు'],
  C_Deds_plus: ['C dues', 'C बकाया', 'Cuotas C', 'C బకాయిలు'],
  PI1_plus: ['Performance incentive 1', 'प्रदर्शन प्रोत्साहन 1', 'Incentivo por rendimiento 1', 'పనితీరు ప్రోత్సాహకం 1'],
  PI2_plus: ['Performance incentive 2', 'प्रदर्शन प्रोत्साहन 2', 'Incentivo por rendimiento 2', 'పనితీరు ప్రోత్సాహకం 2'],
} as const;

/**
 * The position is what links the three lists: te is at place 3 here, in LOCALES and in each entry
 * of WORDS. A new language has to be added at the same place everywhere.
 */
const LANGUAGES = ['en', 'hd', 'sp', 'te'];
const LOCALES = ['en-GB', 'hi-IN', 'es-ES', 'te-IN'];

/**
 * Derived from the keys, so a misspelt word fails at type checking.
 */
export type PayslipWord = keyof typeof WORDS;

/** English for a language that the app doesn't have. */
export function payslipWords(language: string) {
  // An unknown language gives -1, which the maximum lifts to 0, the place of English; te gives 3
  // and stays 3.
  const place = Math.max(0, LANGUAGES.indexOf(language));
  return { locale: LOCALES[place]!, word: (key: PayslipWord): string => WORDS[key][place]! };
}
