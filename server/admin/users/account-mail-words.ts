/**
 * Holds the wording of the account mails in four languages and picks one set by language code. A
 * set combines fixed sentences, such as the label of the code, with functions that put a name or a
 * number into a sentence. The three occasions, recovery, welcome and invitation, each supply a
 * subject and a reason, while the other texts don't depend on the occasion. Nothing is sent or
 * formatted as a mail here.
 */
export interface Occasion {
  readonly subject: string;
  readonly why: string;
}

/**
 * Each language has to fill in every member, so a text added here must be written four times
 * before the types fit.
 */
export interface Words {
  hello(name: string): string;
  userName(name: string): string;
  readonly code: string;
  /**
   * The number is inserted as given and nothing is converted: `minutes(15)` in English gives 'It
   * is good once, for 15 minutes.' The caller chooses between minutes and hours.
   */
  readonly minutes: (count: number) => string;
  readonly hours: (count: number) => string;
  readonly enter: string;
  readonly ignore: string;
  readonly recovery: Occasion;
  /**
   * For people who registered themselves; `invitation` is for those whose account the enterprise
   * has made.
   */
  welcome(enterprise: string): Occasion;
  invitation(enterprise: string): Occasion;
}

/**
 * Also the fallback for unknown languages.
 */
const en: Words = {
  // An empty name gives a greeting without one, 'Hello,', instead of a stray blank before the
  // comma.
  hello: (name) => (name ? `Hello ${name},` : 'Hello,'),
  userName: (name) => `Your user name is ${name}.`,
  code: 'Your One Time Password (OTP)',
  minutes: (count) => `It is good once, for ${count} minutes.`,
  hours: (count) => `It is good once, for ${count} hours.`,
  enter: 'Enter it here',
  ignore: 'If you did not ask for this mail, you can ignore it: nothing changes without the code.',
  recovery: { subject: 'Reset your password', why: 'You asked to set a new password.' },
  welcome: (enterprise) => ({
    subject: `Welcome to ${enterprise}`,
    why: `You have registered with ${enterprise}. All that is left is to choose a password.`,
  }),
  invitation: (enterprise) => ({
    subject: `You are invited to ${enterprise}`,
    why: `${enterprise} has made an account for you. All that is left is to choose a password.`,
  }),
};

const hd: Words = {
  hello: (name) => (name ? `नमस्ते ${name},` : 'नमस्ते,'),
  userName: (name) => `आपका उपयोगकर्ता नाम ${name} है।`,
  code: 'आपका वन टाइम पासवर्ड (OTP)',
  minutes: (count) => `यह सिर्फ़ एक बार और ${count} मिनट तक काम करेगा।`,
  hours: (count) => `यह सिर्फ़ एक बार और ${count} घंटे तक काम करेगा।`,
  enter: 'इसे यहाँ डालें',
  ignore: 'अगर आपने यह ईमेल नहीं माँगा था, तो इसे अनदेखा करें: कोड के बिना कुछ नहीं बदलता।',
  recovery: { subject: 'अपना पासवर्ड रीसेट करें', why: 'आपने नया पासवर्ड सेट करने का अनुरोध किया है।' },
  welcome: (enterprise) => ({
    subject: `${enterprise} में आपका स्वागत है`,
    why: `आपने ${enterprise} में पंजीकरण किया है। अब बस पासवर्ड चुनना बाकी है।`,
  }),
  invitation: (enterprise) => ({
    subject: `${enterprise} की ओर से आमंत्रण`,
    why: `${enterprise} ने आपके लिए खाता बनाया है। अब बस पासवर्ड चुनना बाकी है।`,
  }),
};

const sp: Words = {
  // The Spanish greeting ends in a colon, as is usual in letters, where the other languages have a
  // comma.
  hello: (name) => (name ? `Hola, ${name}:` : 'Hola:'),
  userName: (name) => `Tu nombre de usuario es ${name}.`,
  code: 'Tu contraseña de un solo uso (OTP)',
  minutes: (count) => `Sirve una sola vez, durante ${count} minutos.`,
  hours: (count) => `Sirve una sola vez, durante ${count} horas.`,
  enter: 'Escríbela aquí',
  ignore: 'Si no has pedido este correo, puedes ignorarlo: sin el código no cambia nada.',
  recovery: { subject: 'Restablece tu contraseña', why: 'Has pedido una contraseña nueva.' },
  welcome: (enterprise) => ({
    subject: `Te damos la bienvenida a ${enterprise}`,
    why: `Te has inscrito en ${enterprise}. Solo falta que elijas una contraseña.`,
  }),
  invitation: (enterprise) => ({
    subject: `Invitación a ${enterprise}`,
    why: `${enterprise} ha creado una cuenta para ti. Solo falta que elijas una contraseña.`,
  }),
};

const te: Words = {
  hello: (name) => (name ? `నమస్తే ${name},` : 'నమస్తే,'),
  userName: (name) => `మీ వినియోగదారు పేరు ${name}.`,
  code: 'మీ వన్ టైమ్ పాస్‌వర్డ్ (OTP)',
  minutes: (count) => `ఇది ఒక్కసారి మాత్రమే, ${count} నిమిషాల వరకు పని చేస్తుంది.`,
  hours: (count) => `ఇది ఒక్కసారి మాత్రమే, ${count} గంటల వరకు పని చేస్తుంది.`,
  enter: 'దీన్ని ఇక్కడ నమోదు చేయండి',
  ignore: 'మీరు ఈ ఇమెయిల్‌ను కోరకపోతే, దీన్ని వదిలేయండి: కోడ్ లేకుండా ఏదీ మారదు.',
  recovery: { subject: 'మీ పాస్‌వర్డ్‌ను రీసెట్ చేయండి', why: 'మీరు కొత్త పాస్‌వర్డ్‌ను సెట్ చేయాలని కోరారు.' },
  // The Telugu case ending joins the name directly, so there must be no blank after the
  // placeholder.
  welcome: (enterprise) => ({
    subject: `${enterprise}కు స్వాగతం`,
    why: `మీరు ${enterprise}లో నమోదు చేసుకున్నారు. ఇక పాస్‌వర్డ్‌ను ఎంచుకోవడమే మిగిలింది.`,
  }),
  invitation: (enterprise) => ({
    subject: `${enterprise} నుండి ఆహ్వానం`,
    why: `${enterprise} మీ కోసం ఖాతాను సృష్టించింది. ఇక పాస్‌వర్డ్‌ను ఎంచుకోవడమే మిగిలింది.`,
  }),
};

/**
 * The keys are the app's own codes, the same that the pages use for their names. Hindi is 'hd' and
 * Spanish 'sp', so the ISO codes 'hi' and 'es' would find nothing and give English.
 */
const WORDS: Readonly<Record<string, Words>> = { en, hd, sp, te };

/** English for a language that the app doesn't have. */
export const accountMailWords = (language: string): Words => WORDS[language] ?? en;
