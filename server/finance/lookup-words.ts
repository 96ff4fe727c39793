import type { Words } from '../engine/lookups/lookups.ts';

export const words: Words = {
  'Trial balance': ['शेष परीक्षण', 'Balance de comprobación'],
  'Balance sheet': ['तुलन पत्र', 'Balance general'],
  'Profit and loss': ['लाभ और हानि', 'Pérdidas y ganancias'],
  Assets: ['परिसंपत्तियाँ', 'Activos'],
  Liabilities: ['देनदारियाँ', 'Pasivos'],
  Equity: ['इक्विटी', 'Patrimonio'],
  Income: ['आय', 'Ingresos'],
  Expenses: ['व्यय', 'Gastos'],
  'Accounts receivable': ['प्राप्य खाते', 'Cuentas por cobrar'],
  'Accounts payable': ['देय खाते', 'Cuentas por pagar'],
  Bank: ['बैंक', 'Banco'],
  Purchases: ['खरीद', 'Compras'],
  'Salaries payable': ['देय वेतन', 'Sueldos por pagar'],
  'Taxes payable': ['देय कर', 'Impuestos por pagar'],
  'Retained earnings': ['प्रतिधारित आय', 'Resultados acumulados'],
  Adjusting: ['समायोजन', 'Ajuste'],
  Accrual: ['उपार्जन', 'Devengo'],
  Reversing: ['उत्क्रमण', 'Reversión'],
  'Opening balance': ['प्रारंभिक शेष', 'Saldo inicial'],
};
