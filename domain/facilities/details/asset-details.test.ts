import { expect, it } from 'vitest';
import type { FacilityFeature, FloorsData } from '../sites/floors-data.ts';
import { headerPictureOf, similarTo } from './asset-details.ts';

const place = (facilityName: string, facilityType = 'Room') =>
  ({ properties: { facilityName, facilityType } }) as FacilityFeature;

it('finds three others of the same type, floor by floor and by name', () => {
  const floorsData = [
    { features: [place('Studio'), place('Library'), place('Aula', 'Hall'), place('lab')] },
    { features: [place('Music'), place('Attic')] },
  ];
  const similar = similarTo(place('Library'), { floorsData } as FloorsData);
  expect(similar.map(({ properties }) => properties.facilityName)).toEqual(['lab', 'Studio', 'Attic']);
});

const visual = (visual_file_type: string) => ({
  visual_file_type,
  visual_file_path: 'v',
  visual_file_name: visual_file_type,
});
const picture = { facilityImageFilePath: 'p', facilityImageFileName: 'own' };

it.each([
  [[visual('VIDEO'), visual('IMAGE')], picture, ['v', 'IMAGE']],
  [[visual('AUDIO')], picture, ['p', 'own']],
  [[], { facilityImageFilePath: 'p' }, undefined],
])('the header of %j and %j is %j', (visuals, properties, header) => {
  expect(headerPictureOf({ visuals, properties } as FacilityFeature)).toEqual(header);
});
