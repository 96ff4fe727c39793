import type { Database } from './database.ts';

/** How many paths of a collection can have a column of their own. */
export const KEY_COLUMNS = ['k1', 'k2', 'k3', 'k4', 'k5', 'k6', 'k7', 'k8'] as const;

/** The paths that have a column in every collection: the ready-made filters of a list ask for them. */
export const COMMON_COLUMNS = {
  updatedAt: 'updated_at',
  createdAt: 'created_at',
  'created_by._id': 'creator',
  is_enabled: 'enabled',
} as const;

/** How much of a text sorts it. An index entry holds some 2,700 bytes, and a character takes up to three. */
export const LONGEST_KEY = 800;

/** How many records of an older data folder are indexed in a second, on an ordinary machine. */
const RECORDS_A_SECOND = 20_000;

const INDEXED = [...Object.values(COMMON_COLUMNS), ...KEY_COLUMNS];

/** Seed records have ids below this one. */
export const FIRST_ID = 100_001;

/**
 * All records lie in one table. Their contents are kept out of line, so that filtering, sorting and counting read only
 * the narrow columns beside them: `k1` to `k8` hold what the collection declares as indexed or unique. What a text search
 * looks into lies apart, in rows so short that many can be checked.
 */
const TABLES = `
create table if not exists records (
  collection text not null,
  id bigint not null,
  enterprise_id bigint not null,
  data jsonb not null,
  primary key (collection, id)
) with (toast_tuple_target = 128);
create table if not exists search_texts (
  collection text not null,
  enterprise_id bigint not null,
  id bigint not null,
  search text collate "C" not null,
  primary key (collection, enterprise_id, id)
);
alter table records alter column data set storage external;
create index if not exists records_by_enterprise on records (collection, enterprise_id, id);
alter table records ${INDEXED.map((column) => `add column if not exists ${column} text collate "C"`).join(', ')};
drop index if exists records_by_update;
${INDEXED.map((column) => `create index if not exists records_by_${column} on records (collection, enterprise_id, ${column} nulls first, id);`).join('\n')}
create sequence if not exists record_ids start ${FIRST_ID};

-- The columns that each collection's declaration led to, to see at the start whether they must be filled again.
create table if not exists key_columns (collection text primary key, paths text not null);

create table if not exists record_numbers (
  collection text, field text, enterprise_id bigint, last int not null, primary key (collection, field, enterprise_id)
);

create table if not exists sessions (
  token_hash text primary key,
  profile_id bigint not null,
  enterprise_id bigint not null,
  login_id bigint,
  expires_at timestamptz not null,
  idle_days int not null
);
create index if not exists sessions_by_profile on sessions (profile_id);
create table if not exists push_subscriptions (
  endpoint text primary key,
  session text not null references sessions on delete cascade,
  p256dh text not null,
  auth text not null
);
create index if not exists push_subscriptions_by_session on push_subscriptions (session);
create table if not exists credentials (user_id bigint primary key, password_hash text not null);
create table if not exists one_time_codes (
  purpose text not null,
  code_hash text not null,
  subject_id bigint not null,
  expires_at timestamptz not null,
  primary key (purpose, code_hash)
);
create table if not exists failed_tries (purpose text not null, subject text not null, at timestamptz not null);
create index if not exists failed_tries_by_subject on failed_tries (purpose, subject, at);

-- Published files that a stored change has made out of date.
create table if not exists stale_files (
  publication text, enterprise_id bigint, changes int not null default 1, primary key (publication, enterprise_id)
);
create table if not exists published_paths (
  publication text, enterprise_id bigint, paths text not null, primary key (publication, enterprise_id)
);

-- Apart from the next one, since a function that selects is called for each record instead of becoming part of its query.
create or replace function names_in(value jsonb) returns text language sql immutable as $$
  select string_agg(v, ' ' order by k) from jsonb_each_text(value) as member(k, v) where k like '%name'
$$;
-- What a value is sorted by: texts that are alike for so long keep the order of their ids, as in the columns. Names are
-- sorted as texts even where they are digits, which the blank before them says.
create or replace function sort_key(value jsonb) returns text language sql immutable as $$
  select lower(case
    when jsonb_typeof(value) = 'object' then ' ' || left(names_in(value), ${LONGEST_KEY})
    when octet_length(value #>> '{}') > ${LONGEST_KEY} then left(value #>> '{}', ${LONGEST_KEY})
    else value #>> '{}' end)
$$;
create or replace function sort_number(key text) returns numeric language sql immutable as $$
  select case when key ~ '^-?[0-9]{1,30}([.][0-9]+)?$' then key::numeric end
$$;
-- Plain letters have no accents to take apart, which takes longer than all else.
create or replace function sort_text(key text) returns text language sql immutable as $$
  select case when octet_length(key) = length(key) then key else normalize(key, NFD) end
$$;
-- The same as \`searchedText\` makes of a lower-case text.
create or replace function searched_text(value text) returns text language sql immutable as $$
  select case when octet_length(value) = length(value) then value
    else translate(regexp_replace(normalize(value, NFD), '[\\u0300-\\u036f]', '', 'g'), '‘’', '''''') end
$$;
drop function if exists sort_text(jsonb);
drop function if exists sort_number(jsonb);
`;

/** Tells whoever starts the server why that takes longer than usual. */
export function announceIndex(records: number): void {
  const seconds = Math.ceil(records / RECORDS_A_SECOND);
  if (seconds > 5) console.log(`Making a new search index of ${records} records, once. This takes about ${seconds} s…`);
}

/** Earlier versions kept the searched texts with the records, in one index for all enterprises. */
async function moveSearchTexts(database: Database): Promise<void> {
  const [old] = await database.query<{ records: number }>(
    `select (select count(*)::int from records) as records from pg_attribute
     where attrelid = 'records'::regclass and attname = 'search' and not attisdropped`,
  );
  if (!old) return;
  announceIndex(old.records);
  await database.execute(`
    drop index if exists records_search;
    insert into search_texts select collection, enterprise_id, id, replace(search, ' ', 'Z') from records
      on conflict do nothing;
    alter table records drop column search;
  `);
}

export async function prepareDatabase(database: Database): Promise<void> {
  await database.execute(TABLES);
  await moveSearchTexts(database);
  try {
    await database.execute(`
      create extension if not exists pg_trgm;
      create extension if not exists btree_gin;
      create index if not exists search_texts_by_trigram on search_texts
        using gin (collection, enterprise_id, search gin_trgm_ops);
    `);
    // In kB: each search reads all texts that are not in the index yet, by default up to 4 MB.
    await database.execute('alter index search_texts_by_trigram set (gin_pending_list_limit = 256)');
  } catch {
    // A server without the extensions still finds everything, only slower.
  }
}
