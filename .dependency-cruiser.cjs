const TESTS = '\\.test\\.ts$';
const APP_BASE = '^app/(core|framework)/';

const rule = (name, from, to) => ({ name, severity: 'error', from, to });

module.exports = {
  forbidden: [
    rule('domain-imports-only-domain', { path: '^domain/' }, { pathNot: '^domain/|^node_modules/dayjs/' }),
    rule('app-builds-without-server', { path: '^app/' }, { path: '^(server|scripts|e2e)/' }),
    rule('server-does-not-import-app', { path: '^server/' }, { path: '^(app|e2e)/' }),

    rule('core-imports-only-core', { path: '^app/core/' }, { path: '^app/', pathNot: '^app/core/' }),
    rule('framework-knows-no-area', { path: '^app/framework/' }, { path: '^app/', pathNot: APP_BASE }),
    rule(
      'app-areas-meet-in-index',
      { path: '^app/([^/]+)/', pathNot: APP_BASE },
      { path: '^app/', pathNot: ['^app/$1/', APP_BASE, '^app/[^/]+/index\\.ts$'] },
    ),

    rule('engine-knows-no-area', { path: '^server/engine/' }, { path: '^server/', pathNot: '^server/engine/' }),
    rule(
      'server-areas-meet-in-index',
      { path: '^server/([^/]+)/', pathNot: '^server/engine/' },
      { path: '^server/', pathNot: ['^server/($1|engine|admin)/', '^server/[^/]+/index\\.ts$'] },
    ),

    // Type imports and lazy imports don't take part in the order in which modules load.
    rule(
      'no-circles',
      {},
      { circular: true, viaOnly: { dependencyTypesNot: ['type-only', 'type-import', 'dynamic-import'] } },
    ),
    {
      ...rule('no-circles-between-areas', { path: '^(app|server)/[^/]+$' }, { circular: true }),
      scope: 'folder',
    },
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    exclude: { path: ['^app/assets/', TESTS] },
    tsPreCompilationDeps: true,
    enhancedResolveOptions: { exportsFields: ['exports'], conditionNames: ['import', 'node', 'default'] },
  },
};
