import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

@Component({ selector: 'app-login', imports: [TranslatePipe], template: `<h1>{{ 'LOGIN_FIELDS.LOGIN' | translate }}</h1>` })
export class LoginComponent {}
