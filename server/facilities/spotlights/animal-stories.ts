import type { Words } from './sample-walks.ts';

export interface AnimalStory {
  /** The English name is the camera's label for it. */
  readonly name: Words;
  readonly fact: Words;
  readonly question: Words;
  readonly answers: readonly [right: string, wrong: string];
  readonly reason: Words;
}

export const ANIMALS: readonly AnimalStory[] = [
  {
    name: ['Bird', 'पक्षी', 'Ave', 'పక్షి'],
    fact: [
      'Birds are the only living animals with feathers.',
      'पक्षी ही ऐसे जीवित प्राणी हैं जिनके पंख परों से बने होते हैं।',
      'Las aves son los únicos animales vivos con plumas.',
      'ఈకలు ఉన్న జీవులు పక్షులు మాత్రమే.',
    ],
    question: [
      'How many eyelids does a bird have on each eye?',
      'पक्षी की हर आँख पर कितनी पलकें होती हैं?',
      '¿Cuántos párpados tiene un ave en cada ojo?',
      'పక్షికి ఒక్కో కంటికి ఎన్ని కనురెప్పలు ఉంటాయి?',
    ],
    answers: ['3', '1'],
    reason: [
      'The third one is clear, and wipes the eye in flight.',
      'तीसरी पलक पारदर्शी होती है और उड़ान में आँख साफ़ करती है।',
      'El tercero es transparente y limpia el ojo en vuelo.',
      'మూడోది పారదర్శకంగా ఉండి, ఎగిరేటప్పుడు కంటిని శుభ్రం చేస్తుంది.',
    ],
  },
  {
    name: ['Cat', 'बिल्ली', 'Gato', 'పిల్లి'],
    fact: [
      'A cat sleeps through more than half of its life.',
      'बिल्ली अपना आधे से ज़्यादा जीवन सोकर बिताती है।',
      'Un gato duerme más de la mitad de su vida.',
      'పిల్లి తన జీవితంలో సగానికి పైగా నిద్రలోనే గడుపుతుంది.',
    ],
    question: [
      'How many toes do most cats have?',
      'ज़्यादातर बिल्लियों की कितनी उँगलियाँ होती हैं?',
      '¿Cuántos dedos tiene la mayoría de los gatos?',
      'చాలా పిల్లులకు ఎన్ని కాలి వేళ్లు ఉంటాయి?',
    ],
    answers: ['18', '20'],
    reason: [
      'Five on each front paw, and four on each hind paw.',
      'आगे के हर पंजे में पाँच और पीछे के हर पंजे में चार।',
      'Cinco en cada pata delantera y cuatro en cada trasera.',
      'ముందు కాళ్లకు ఐదేసి, వెనుక కాళ్లకు నాలుగేసి.',
    ],
  },
  {
    name: ['Dog', 'कुत्ता', 'Perro', 'కుక్క'],
    fact: [
      'Dogs were the first animals to live with people.',
      'कुत्ते इंसानों के साथ रहने वाले पहले जानवर थे।',
      'Los perros fueron los primeros animales en vivir con las personas.',
      'మనుషులతో కలిసి జీవించిన మొదటి జంతువులు కుక్కలు.',
    ],
    question: [
      'How many teeth does a grown dog have?',
      'बड़े कुत्ते के कितने दाँत होते हैं?',
      '¿Cuántos dientes tiene un perro adulto?',
      'పెద్ద కుక్కకు ఎన్ని పళ్లు ఉంటాయి?',
    ],
    answers: ['42', '32'],
    reason: [
      'That is ten more than a grown person has.',
      'यह बड़े इंसान से दस ज़्यादा हैं।',
      'Son diez más que los de una persona adulta.',
      'అంటే పెద్ద మనిషి కంటే పది ఎక్కువ.',
    ],
  },
  {
    name: ['Horse', 'घोड़ा', 'Caballo', 'గుర్రం'],
    fact: [
      'A horse locks its legs and dozes standing up.',
      'घोड़ा अपने पैर जमाकर खड़े-खड़े झपकी ले लेता है।',
      'El caballo bloquea las patas y dormita de pie.',
      'గుర్రం కాళ్లు బిగించి నిలబడే కునుకు తీస్తుంది.',
    ],
    question: [
      'On how many toes does each leg stand?',
      'हर पैर कितनी उँगलियों पर टिका होता है?',
      '¿Sobre cuántos dedos se apoya cada pata?',
      'ఒక్కో కాలు ఎన్ని వేళ్లపై నిలుస్తుంది?',
    ],
    answers: ['1', '3'],
    reason: [
      'The hoof is the nail of one very strong toe.',
      'खुर एक बहुत मज़बूत उँगली का नाख़ून है।',
      'El casco es la uña de un único dedo muy fuerte.',
      'గిట్ట అంటే చాలా బలమైన ఒక వేలి గోరు.',
    ],
  },
  {
    name: ['Sheep', 'भेड़', 'Oveja', 'గొర్రె'],
    fact: [
      'Sheep remember the faces of their flock for years.',
      'भेड़ें अपने झुंड के चेहरे बरसों याद रखती हैं।',
      'Las ovejas recuerdan durante años las caras de su rebaño.',
      'గొర్రెలు తమ మందలోని ముఖాలను ఏళ్ల తరబడి గుర్తుంచుకుంటాయి.',
    ],
    question: [
      'How many upper front teeth does a sheep have?',
      'भेड़ के ऊपर आगे के कितने दाँत होते हैं?',
      '¿Cuántos incisivos superiores tiene una oveja?',
      'గొర్రెకు పై దవడలో ముందు పళ్లు ఎన్ని ఉంటాయి?',
    ],
    answers: ['0', '6'],
    reason: [
      'It tears grass against a hard pad instead.',
      'वह घास को एक सख़्त गद्दी से दबाकर तोड़ती है।',
      'Arranca la hierba contra una almohadilla dura.',
      'వాటికి బదులు గట్టి చిగురుకు నొక్కి గడ్డిని తెంపుతుంది.',
    ],
  },
  {
    name: ['Cow', 'गाय', 'Vaca', 'ఆవు'],
    fact: [
      'A cow chews the cud for about eight hours a day.',
      'गाय दिन में लगभग आठ घंटे जुगाली करती है।',
      'Una vaca rumia unas ocho horas al día.',
      'ఆవు రోజుకు దాదాపు ఎనిమిది గంటలు నెమరు వేస్తుంది.',
    ],
    question: [
      'How many chambers does its stomach have?',
      'उसके पेट में कितने भाग होते हैं?',
      '¿Cuántas cavidades tiene su estómago?',
      'దాని కడుపులో ఎన్ని గదులు ఉంటాయి?',
    ],
    answers: ['4', '2'],
    reason: [
      'The largest holds as much as a bathtub.',
      'सबसे बड़े भाग में एक बाथटब जितना समाता है।',
      'En la mayor cabe tanto como en una bañera.',
      'అతి పెద్ద గదిలో ఒక బాత్‌టబ్‌లో పట్టేంత పడుతుంది.',
    ],
  },
  {
    name: ['Elephant', 'हाथी', 'Elefante', 'ఏనుగు'],
    fact: [
      'The largest land animal can pick up a peanut with its trunk.',
      'ज़मीन का सबसे बड़ा जानवर सूँड से मूँगफली तक उठा लेता है।',
      'El mayor animal terrestre puede recoger un cacahuete con la trompa.',
      'నేలపై అతి పెద్ద జంతువు తొండంతో వేరుశనగ గింజను కూడా తీసుకోగలదు.',
    ],
    question: [
      'For how many months does a mother carry her calf?',
      'हथिनी कितने महीने गर्भवती रहती है?',
      '¿Cuántos meses dura su gestación?',
      'తల్లి ఏనుగు ఎన్ని నెలలు గర్భంతో ఉంటుంది?',
    ],
    answers: ['22', '9'],
    reason: [
      'No other mammal takes longer.',
      'कोई और स्तनधारी इससे ज़्यादा समय नहीं लेता।',
      'Ningún otro mamífero tarda más.',
      'మరే క్షీరదానికీ ఇంతకంటే ఎక్కువ సమయం పట్టదు.',
    ],
  },
  {
    name: ['Bear', 'भालू', 'Oso', 'ఎలుగుబంటి'],
    fact: [
      'Bears walk on the soles of their feet, as we do.',
      'भालू हमारी तरह पूरे तलवों पर चलते हैं।',
      'Los osos caminan sobre las plantas de los pies, como nosotros.',
      'ఎలుగుబంట్లు మనలాగే అరికాళ్లపై నడుస్తాయి.',
    ],
    question: [
      'How many species of bear are there?',
      'भालू की कितनी प्रजातियाँ हैं?',
      '¿Cuántas especies de oso hay?',
      'ఎలుగుబంట్లలో ఎన్ని జాతులు ఉన్నాయి?',
    ],
    answers: ['8', '20'],
    reason: [
      'The giant panda is one of them; the koala is not.',
      'विशाल पांडा उनमें से एक है, कोआला नहीं।',
      'El panda gigante es una de ellas; el koala, no.',
      'జెయింట్ పాండా వాటిలో ఒకటి; కోలా కాదు.',
    ],
  },
  {
    name: ['Zebra', 'ज़ेबरा', 'Cebra', 'జీబ్రా'],
    fact: [
      'No two zebras have the same stripes.',
      'किन्हीं दो ज़ेबरा की धारियाँ एक जैसी नहीं होतीं।',
      'No hay dos cebras con las mismas rayas.',
      'ఏ రెండు జీబ్రాల చారలూ ఒకేలా ఉండవు.',
    ],
    question: [
      'How many species of zebra are there?',
      'ज़ेबरा की कितनी प्रजातियाँ हैं?',
      '¿Cuántas especies de cebra hay?',
      'జీబ్రాలలో ఎన్ని జాతులు ఉన్నాయి?',
    ],
    answers: ['3', '12'],
    reason: ['All of them live in Africa.', 'ये सभी अफ़्रीका में रहती हैं।', 'Todas viven en África.', 'అవన్నీ ఆఫ్రికాలోనే ఉంటాయి.'],
  },
  {
    name: ['Giraffe', 'जिराफ़', 'Jirafa', 'జిరాఫీ'],
    fact: [
      'A giraffe is as tall as a grown person on the day it is born.',
      'जन्म के दिन ही जिराफ़ बड़े इंसान जितना ऊँचा होता है।',
      'Al nacer, una jirafa ya es tan alta como una persona adulta.',
      'పుట్టిన రోజునే జిరాఫీ పెద్ద మనిషంత ఎత్తు ఉంటుంది.',
    ],
    question: [
      'How many bones are in its neck?',
      'उसकी गर्दन में कितनी हड्डियाँ होती हैं?',
      '¿Cuántos huesos tiene su cuello?',
      'దాని మెడలో ఎన్ని ఎముకలు ఉంటాయి?',
    ],
    answers: ['7', '21'],
    reason: [
      'As many as in yours, only much longer.',
      'उतनी ही जितनी आपकी गर्दन में, बस बहुत लंबी।',
      'Tantos como el tuyo, solo que mucho más largos.',
      'మీ మెడలో ఉన్నన్నే, కానీ చాలా పొడవైనవి.',
    ],
  },
];
