export { CAMSECONDS, HealthDeviceService } from './devices/health-device-service.ts';
