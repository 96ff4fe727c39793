export { FacilitiesService } from './sites/facilities-service.ts';
