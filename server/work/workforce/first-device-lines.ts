import { infraElement } from '../../../domain/work/projects/infra-element.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { seed } from '../../engine/seeds/seed.ts';

/** The employees' records list the devices that the inventory has them hold. */
export default seed('devices of employees', 37, async ({ work: { records } }) => {
  const held = (await records.find(infraElement)).flatMap((device) =>
    device.infra_assignments
      .filter(({ effective_end_date }) => !effective_end_date)
      .map(({ assigned_to }) => ({ holder: assigned_to.work_resource_id, device })),
  );
  for (const [holder, some] of Map.groupBy(held, (one) => one.holder)) {
    const devices = some.map(({ device: { _id, device_name, device_number, business_entity_name } }) => ({
      _id,
      device_id: _id,
      device_name,
      device_number,
      business_entity_name,
    }));
    await records.updateQuietly(workResource, holder, { devices });
  }
});
