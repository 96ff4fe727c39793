import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  'Trial balance': ['तलपट', 'Balance de comprobación', 'ట్రయల్ బ్యాలెన్స్'],
  'Balance sheet': ['तुलन पत्र', 'Balance general', 'బ్యాలెన్స్ షీట్'],
  'Profit and loss': ['लाभ और हानि', 'Pérdidas y ganancias', 'లాభనష్టాలు'],
  Assets: ['परिसंपत्तियाँ', 'Activos', 'ఆస్తులు'],
  Liabilities: ['देनदारियाँ', 'Pasivos', 'అప్పులు'],
  Equity: ['इक्विटी', 'Patrimonio', 'ఈక్విటీ'],
  Income: ['आय', 'Ingresos', 'ఆదాయం'],
  Expenses: ['व्यय', 'Gastos', 'ఖర్చులు'],
  'Accounts receivable': ['प्राप्य खाते', 'Cuentas por cobrar', 'రావలసిన ఖాతాలు'],
  'Accounts payable': ['देय खाते', 'Cuentas por pagar', 'చెల్లించవలసిన ఖాతాలు'],
  Bank: ['बैंक', 'Banco', 'బ్యాంకు'],
  Purchases: ['खरीद', 'Compras', 'కొనుగోళ్లు'],
  'Salaries payable': ['देय वेतन', 'Sueldos por pagar', 'చెల్లించవలసిన జీతాలు'],
  'Taxes payable': ['देय कर', 'Impuestos por pagar', 'చెల్లించవలసిన పన్నులు'],
  'Retained earnings': ['प्रतिधारित आय', 'Resultados acumulados', 'నిలుపుదల లాభాలు'],
  Adjusting: ['समायोजन', 'Ajuste', 'సర్దుబాటు'],
  Accrual: ['उपार्जन', 'Devengo', 'అక్రూవల్'],
  Reversing: ['उत्क्रमण', 'Reversión', 'రివర్సల్'],
  'Opening balance': ['प्रारंभिक शेष', 'Saldo inicial', 'ప్రారంభ నిల్వ'],
};
