import { lookups, type Words } from '../../../engine/lookups/lookups.ts';

const words: Words = {
  'Pay as listed': ['सूची के अनुसार भुगतान', 'Pagar según lo indicado', 'జాబితా ప్రకారం చెల్లించండి'],
  'Hours corrected': ['घंटे सुधारे गए', 'Horas corregidas', 'గంటలు సరిదిద్దారు'],
  'Ask the supervisor': ['पर्यवेक्षक से पूछें', 'Consultar al supervisor', 'సూపర్‌వైజర్‌ను అడగండి'],
  'Final settlement': ['अंतिम हिसाब', 'Finiquito', 'తుది పరిష్కారం'],
  'Pay by transfer': ['बैंक अंतरण से भुगतान', 'Pagar por transferencia', 'బదిలీతో చెల్లించండి'],
  'Pay by cheque': ['चेक से भुगतान', 'Pagar con cheque', 'చెక్కుతో చెల్లించండి'],
  'Pay in cash': ['नकद भुगतान', 'Pagar en efectivo', 'నగదుగా చెల్లించండి'],
  'Hold the payment': ['भुगतान रोकें', 'Retener el pago', 'చెల్లింపును ఆపండి'],
  'City Savings Bank': ['सिटी बचत बैंक', 'Caja de Ahorros Municipal', 'సిటీ సేవింగ్స్ బ్యాంక్'],
  'Cooperative Bank': ['सहकारी बैंक', 'Banco Cooperativo', 'కోఆపరేటివ్ బ్యాంక్'],
  'Merchants Bank': ['व्यापारी बैंक', 'Banco Mercantil', 'మర్చంట్స్ బ్యాంక్'],
};

export default lookups('WORK', words, {
  WORK_HR_ACTIONS: ['Pay as listed', 'Hours corrected', 'Ask the supervisor', 'Final settlement'],
  WORK_ACCOUNTING_ACTIONS: ['Pay by transfer', 'Pay by cheque', 'Pay in cash', 'Hold the payment'],
  BANK_NAMES: ['City Savings Bank', 'Cooperative Bank', 'Merchants Bank', 'Other'],
});
