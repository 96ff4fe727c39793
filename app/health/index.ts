export { HealthDeviceService } from './devices/health-device-service.ts';
