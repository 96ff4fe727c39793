import { lookups, type Words } from '../../../engine/lookups/lookups.ts';

const words: Words = {
  'Pay as listed': ['सूची के अनुसार भुगतान', 'Pagar según lo indicado'],
  'Hours corrected': ['घंटे सुधारे गए', 'Horas corregidas'],
  'Ask the supervisor': ['पर्यवेक्षक से पूछें', 'Consultar al supervisor'],
  'Final settlement': ['अंतिम हिसाब', 'Finiquito'],
  'Pay by transfer': ['बैंक अंतरण से भुगतान', 'Pagar por transferencia'],
  'Pay by cheque': ['चेक से भुगतान', 'Pagar con cheque'],
  'Pay in cash': ['नकद भुगतान', 'Pagar en efectivo'],
  'Hold the payment': ['भुगतान रोकें', 'Retener el pago'],
  'City Savings Bank': ['सिटी बचत बैंक', 'Caja de Ahorros Municipal'],
  'Cooperative Bank': ['सहकारी बैंक', 'Banco Cooperativo'],
  'Merchants Bank': ['व्यापारी बैंक', 'Banco Mercantil'],
};

export default lookups('WORK', words, {
  WORK_HR_ACTIONS: ['Pay as listed', 'Hours corrected', 'Ask the supervisor', 'Final settlement'],
  WORK_ACCOUNTING_ACTIONS: ['Pay by transfer', 'Pay by cheque', 'Pay in cash', 'Hold the payment'],
  BANK_NAMES: ['City Savings Bank', 'Cooperative Bank', 'Merchants Bank', 'Other'],
});
