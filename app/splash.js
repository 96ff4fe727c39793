// Shows the enterprise's splash screen from the first paint until the app has a page. Storage keys: storage-keys.ts.
(function () {
  const HOLD_MS = 1000;
  const FADE_MS = 250;
  const RETRY_MS = 3000;
  const MOST_RELOADS = 5;
  const stored = (key) => (localStorage.getItem(key) || '').replace(/^(null|undefined)$/, '');
  const enterprise = stored('selected_enterprise') || window.__env?.build_json?.enterprise_id || '0';
  const base = stored('s3_url') || '/';
  const key = `splash_screen_${enterprise}`;
  // Only the first start of a session waits for the picture; reloads go on as soon as they can.
  const isFirstStart = !sessionStorage.getItem('splash_shown');
  sessionStorage.setItem('splash_shown', 'true');

  const splash = document.createElement('div');
  splash.id = 'splash';
  splash.setAttribute('aria-hidden', 'true');
  let heldUntil = 0;
  let isOver = false;

  function show({ image, text }) {
    if (isOver || (!image && !text)) return;
    splash.dataset.text = text;
    splash.classList.toggle('with-picture', !!image);
    splash.style.setProperty(
      '--picture',
      image ? `url(${JSON.stringify(new URL(base + image, document.baseURI).href)})` : 'none',
    );
    if (image && isFirstStart) heldUntil ||= Date.now() + HOLD_MS;
    if (!splash.isConnected) document.body.append(splash);
  }

  function end() {
    isOver = true;
    setTimeout(
      () => {
        splash.classList.add('over');
        setTimeout(() => splash.remove(), FADE_MS);
      },
      Math.max(0, heldUntil - Date.now()),
    );
  }

  const root = document.querySelector('app-root');
  // The texts come with the app, which is what this waits for.
  const loading = { hd: 'लोड हो रहा है', sp: 'Cargando', te: 'లోడ్ అవుతోంది' }[stored('loginUserLanguage')];
  if (loading) document.getElementById('loader').setAttribute('aria-label', loading);

  new MutationObserver((_changes, observer) => {
    if (!root.querySelector('router-outlet + *')) return;
    observer.disconnect();
    sessionStorage.removeItem('start_reloads');
    end();
  }).observe(root, { childList: true });

  /** Code that a break of the connection has kept away doesn't come by itself. */
  function startAnew() {
    const reloads = Number(sessionStorage.getItem('start_reloads'));
    // What so many haven't brought, the next one won't bring either.
    if (reloads === MOST_RELOADS) return;
    const reload = () => {
      sessionStorage.setItem('start_reloads', reloads + 1);
      location.reload();
    };
    const wait = () => setTimeout(tryAgain, RETRY_MS * (reloads + 1));
    const tryAgain = () =>
      fetch('/', { method: 'HEAD', cache: 'no-store' }).then(({ ok }) => (ok ? reload() : wait()), wait);
    wait();
  }
  // `env.js` hasn't come, without which nothing starts.
  if (!window.__env) startAnew();
  addEventListener('start-interrupted', startAnew);
  addEventListener('error', ({ target }) => target.matches?.('script[src^=main]') && startAnew(), true);

  if (stored(key)) show(JSON.parse(stored(key)));
  fetch(`${base}assets/enterprises/${enterprise}/splash_screen.json`)
    .then((reply) => reply.json())
    .then(({ image = '', text = '' }) => {
      localStorage.setItem(key, JSON.stringify({ image, text }));
      show({ image, text });
    })
    // Offline, the stored copy is all there is.
    .catch(() => {});
})();
