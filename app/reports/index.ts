export { DashboardService } from './dashboards/dashboard-service.ts';
export { CheersCountComponent } from './dashboards/live/cheers-count.component.ts';
export { DashboardObj } from './dashboards/live/dashboard-obj.ts';
export { FansLeaderboardComponent } from './dashboards/live/fans-leaderboard.component.ts';
export { LiveBoard } from './dashboards/live/live-board.ts';
export { LiveWidgetComponent } from './dashboards/live/live-widget.component.ts';
export { WidgetBoardComponent } from './dashboards/view/widget-board.component.ts';
export { WidgetComponent } from './dashboards/view/widget.component.ts';
