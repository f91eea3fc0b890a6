import { BaseModel, type Source } from '../base-model';
import { withModels } from '../model-conversion';
import { SessionMUser } from './session-m-user';

/** Answer to a registration; both halves describe the new guest. */
export class SessionMAuthResponse extends BaseModel {
  oauth?: SessionMUser;
  user?: SessionMUser;

  constructor(source?: Source<SessionMAuthResponse>) {
    super();
    this.initialize(withModels(source, { oauth: SessionMUser, user: SessionMUser }));
  }
}
