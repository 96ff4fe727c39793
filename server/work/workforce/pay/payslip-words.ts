const WORDS = {
  payslip: ['Payslip', 'वेतन पर्ची', 'Nómina'],
  employee: ['Employee', 'कर्मचारी', 'Empleado'],
  number: ['Resource number', 'कर्मचारी संख्या', 'Número de empleado'],
  designation: ['Job title', 'पद', 'Puesto'],
  department: ['Department', 'विभाग', 'Departamento'],
  joined: ['Joined on', 'कार्यग्रहण तिथि', 'Fecha de alta'],
  hours: ['Hours paid', 'भुगतान के घंटे', 'Horas pagadas'],
  bank: ['Bank', 'बैंक', 'Banco'],
  account: ['Bank account', 'बैंक खाता', 'Cuenta bancaria'],
  fund: ['Provident fund account', 'भविष्य निधि खाता', 'Cuenta del fondo de previsión'],
  earnings: ['Earnings', 'आमदनी', 'Devengos'],
  deductions: ['Deductions', 'कटौतियाँ', 'Deducciones'],
  contributions: ['Employer contributions', 'नियोक्ता अंशदान', 'Aportaciones de la empresa'],
  total: ['Total', 'कुल', 'Total'],
  net: ['Net pay', 'शुद्ध वेतन', 'Líquido a percibir'],
  TDS_minus: ['Tax deducted at source', 'स्रोत पर काटा गया कर', 'Retención de impuestos'],
  Adv_Lns_minus: ['Advances and loans', 'अग्रिम और ऋण', 'Anticipos y préstamos'],
  O_Deds_minus: ['Other deductions', 'अन्य कटौतियाँ', 'Otras deducciones'],
  Inc_Bon_plus: ['Incentive and bonus', 'प्रोत्साहन और बोनस', 'Incentivos y primas'],
  Arrs_LEnc_plus: ['Arrears and leave encashment', 'बकाया और अवकाश नकदीकरण', 'Atrasos y vacaciones pagadas'],
  O_Deds_plus: ['Deductions refunded', 'लौटाई गई कटौतियाँ', 'Deducciones devueltas'],
  C_Deds_plus: ['C dues', 'सी देय', 'Cuotas C'],
  PI1_plus: ['Performance incentive 1', 'प्रदर्शन प्रोत्साहन 1', 'Incentivo por rendimiento 1'],
  PI2_plus: ['Performance incentive 2', 'प्रदर्शन प्रोत्साहन 2', 'Incentivo por rendimiento 2'],
} as const;

const LANGUAGES = ['en', 'hd', 'sp'];
const LOCALES = ['en-GB', 'hi-IN', 'es-ES'];

export type PayslipWord = keyof typeof WORDS;

/** English for a language that the app doesn't have. */
export function payslipWords(language: string) {
  const place = Math.max(0, LANGUAGES.indexOf(language));
  return { locale: LOCALES[place]!, word: (key: PayslipWord): string => WORDS[key][place]! };
}
