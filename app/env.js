// Where this copy of the app finds its server, and a few choices that operators make without building it again.
(function () {
  const here = location.origin + '/';
  const hosted = (name) => ({
    apiUrl: `https://api.${name}.example.org/`,
    domainUrl: `https://${name}.example.org/`,
    socketDomainUrl: `https://socket.${name}.example.org/`,
  });
  window.__env = Object.assign(window.__env || {}, {
    build_json: {
      enterprise_id: '',
      enterprise_name: 'Brisolt',
      short_name: 'Brisolt',
      S3URL: here + 'QA/',
      load_landing_page_without_login: true,
      is_guest_user_link_enable: false,
      is_sync_enable: false,
      is_registration_link_enable: true,
      is_all_enterprises_link_enable: false,
      notification_count_interval: 30000,
      show_header_languages_list: false,
    },
    instances: {
      uat: hosted('uat'),
      duat: hosted('duat'),
      psup: hosted('psup'),
      dsup: hosted('dsup'),
      dev: hosted('dev'),
      qa: hosted('qa'),
      local: {
        apiUrl: 'http://localhost:3000/',
        domainUrl: 'http://localhost:8100/',
        socketDomainUrl: 'http://localhost:3000/',
      },
      // The server that handed out this script.
      demo: { apiUrl: here, domainUrl: here, socketDomainUrl: here },
    },
    instance: 'demo',
    // The map's background tiles and outdoor routes. Floor plans and indoor routes need none of these services.
    // Your own credit beside theirs: attribution: { icon: 'fa-building', name: 'Name', url: 'https://…' }.
    map: {
      OSM: { url: 'https://{s}.tile.openstreetmap.org/', credit: '© OpenStreetMap contributors' },
      Mapbox: { url: 'https://api.mapbox.com/', key: '', credit: '© Mapbox © OpenStreetMap' },
      Bing: { url: 'https://dev.virtualearth.net/', key: '', credit: '© Microsoft' },
      routes: { url: '', key: '' },
    },
    // A chat-bot of another maker: chat_bot: { script: 'https://…', element: 'its-element', attributes: {} }. Without it nothing is loaded from elsewhere.
  });
})();
