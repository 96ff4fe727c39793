export { DashboardService } from './dashboards/dashboard-service.ts';
export { DashboardObj } from './dashboards/live/dashboard-obj.ts';
export { LiveBoard } from './dashboards/live/live-board.ts';
export { WidgetBoardComponent } from './dashboards/view/widget-board.component.ts';
