// In the words of old browsers: tells those that .browserslistrc leaves out why the app doesn't start.
(function () {
  var styles = window.CSS && CSS.supports && CSS.supports('color', 'light-dark(red, red)') && CSS.supports('zoom', '1');
  if (styles && typeof Map === 'function' && Map.groupBy) return;
  var texts = {
    en: 'This browser is too old for this app. Please update it, or use the latest Chrome, Edge, Firefox or Safari.',
    hi: 'यह ब्राउज़र इस ऐप के लिए बहुत पुराना है। इसे अपडेट करें, या Chrome, Edge, Firefox या Safari का नया संस्करण इस्तेमाल करें।',
    es: 'Este navegador es demasiado antiguo para esta aplicación. Actualícelo o use la última versión de Chrome, Edge, Firefox o Safari.',
    te: 'ఈ బ్రౌజర్ ఈ యాప్‌కు చాలా పాతది. దీన్ని అప్‌డేట్ చేయండి, లేదా Chrome, Edge, Firefox లేదా Safari తాజా వెర్షన్‌ను ఉపయోగించండి.',
  };
  var language = (navigator.language || 'en').slice(0, 2);
  document.documentElement.lang = texts[language] ? language : 'en';
  // The last tag turns the rest of the page, with the app's scripts, into hidden text.
  var look = 'max-width: 30em; margin: 20vh auto; padding: 0 16px; font: 18px/1.5 sans-serif';
  document.write('<p role="alert" style="' + look + '">' + (texts[language] || texts.en) + '</p><plaintext hidden>');
})();
