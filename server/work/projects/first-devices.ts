import { infraElement } from '../../../domain/work/projects/infra-element.ts';
import { refOf, workResource } from '../../../domain/work/workforce/work-resource.ts';
import { seed } from '../../engine/seeds/seed.ts';

/** Each step of a history holds from its day, counted from the first start, until the next one begins. */
type Steps = readonly (readonly [value: string, since: number, notes?: string])[];

interface SampleDevice {
  readonly of: number;
  readonly number: string;
  readonly name: string;
  readonly kind: readonly [type: string, make: string, model: string, build: string];
  readonly inside?: readonly [processor: string, disk: string];
  readonly location: string;
  readonly statuses: Steps;
  readonly ram?: Steps;
  readonly holders?: Steps;
}

const DEVICES: readonly SampleDevice[] = [
  {
    of: 3,
    number: 'HW-0012',
    name: 'Workshop laptop',
    kind: ['LAPTOP', 'DELL', 'Field 14', 'RUGGED'],
    inside: ['8 cores, 2.8 GHz', '512'],
    location: 'BRANCH_OFFICE',
    statuses: [
      ['IN_USE', -700],
      ['IN_REPAIR', -120, 'Keyboard damaged by water.'],
      ['IN_USE', -105],
    ],
    ram: [
      ['8', -700],
      ['16', -105],
    ],
    holders: [
      ['Marco Bianchi', -700],
      ['Emil Torres', -105, 'With charger and dock.'],
    ],
  },
  {
    of: 3,
    number: 'HW-0017',
    name: 'Design workstation',
    kind: ['DESKTOP', 'HP', 'Tower 8', 'STANDARD'],
    inside: ['16 cores, 3.4 GHz', '2000'],
    location: 'HEAD_OFFICE',
    statuses: [['IN_USE', -420]],
    ram: [['32', -420]],
    holders: [['Dev Anand', -420]],
  },
  {
    of: 3,
    number: 'HW-0021',
    name: 'Inspection tablet',
    kind: ['TABLET', 'SAMSUNG', 'Active 10', 'RUGGED'],
    inside: ['8 cores, 2.4 GHz', '128'],
    location: 'BRANCH_OFFICE',
    statuses: [
      ['IN_USE', -200],
      ['IN_REPAIR', -4, 'Screen cracked on the quay.'],
    ],
    ram: [['6', -200]],
    holders: [['Stefan Vogel', -200]],
  },
  {
    of: 3,
    number: 'HW-0024',
    name: 'Drawing plotter',
    kind: ['PRINTER', 'HP', 'Wide 36', 'STANDARD'],
    location: 'HEAD_OFFICE',
    statuses: [['IN_USE', -310]],
  },
  {
    of: 3,
    number: 'HW-0030',
    name: 'Spare laptop',
    kind: ['LAPTOP', 'LENOVO', 'Office 13', 'COMPACT'],
    inside: ['8 cores, 2.6 GHz', '256'],
    location: 'STORE_ROOM',
    statuses: [['IN_STOCK', -20, 'Ready for the next new colleague.']],
    ram: [['16', -20]],
  },
  {
    of: 1,
    number: 'RS-004',
    name: 'Office laptop',
    kind: ['LAPTOP', 'ACER', 'Office 15', 'STANDARD'],
    inside: ['6 cores, 2.4 GHz', '512'],
    location: 'HEAD_OFFICE',
    statuses: [['IN_USE', -380]],
    ram: [['8', -380]],
    holders: [['Owen Pratt', -380]],
  },
];

export default seed('work devices', 34, async ({ addAll, enterprise, lookup, daysFromNow, work }) => {
  const resources = await work.records.find(workResource);
  const code = (type: string, name?: string) => lookup(`WORK_INFRA_ELEMENT_${type}`, name);
  const linesOf = <L>(steps: Steps | undefined, line: (value: string) => L) =>
    (steps ?? []).map(([value, since, notes], place, all) => {
      const until = all[place + 1]?.[1];
      return {
        _id: place + 1,
        ...line(value),
        notes,
        effective_start_date: daysFromNow(since, 0),
        effective_end_date: until === undefined ? null : daysFromNow(until, 0),
        last_updatedAt: daysFromNow(until ?? since, 9),
      };
    });
  await addAll(
    infraElement,
    DEVICES.map(({ of, number, kind: [type, make, model, build], ...sample }) => {
      const statuses = linesOf(sample.statuses, (name) => ({ status: code('STATUSES', name) }));
      const { status } = statuses.at(-1)!;
      const holder = (name: string) =>
        resources.find((one) => one.enterprise.enterprise_id === of && one.work_resource_name === name)!;
      return {
        enterprise: enterprise(of),
        business_entity_name: lookup('BUSINESS_ENTITY_NAMES'),
        device_number: number,
        device_name: sample.name,
        device_type: code('DEVICE_TYPES', type),
        make: code('MAKES', make),
        model,
        processor: sample.inside?.[0],
        hdd_gb: sample.inside?.[1],
        serial_number: `${make.slice(0, 2)}${(48_271 * Number(number.slice(3)) + 7_300_000).toString()}`,
        build1: code('BUILD_1', type === 'LAPTOP' ? 'ALUMINIUM' : 'PLASTIC'),
        build2: code('BUILD_2', build),
        location: code('LOCATIONS', sample.location),
        acquired_date: statuses[0]!.effective_start_date,
        in_use: status.lookup_name !== 'IN_STOCK',
        shared: type === 'PRINTER',
        status,
        statuses,
        ram_details: linesOf(sample.ram, (ram1_gb) => ({ ram1_gb, ram2_gb: '0', ram3_gb: '0', ram4_gb: '0' })),
        infra_assignments: linesOf(sample.holders, (name) => ({ assigned_to: refOf(holder(name)) })),
      };
    }),
  );
});
