// Calls of the services that know the player. Requests and replies are plain objects.

const flow = require('lib/flow');

const manager = () => CS.CommunicationManager.Instance;

function send(request, method, type, fields) {
  return new Promise((resolve, reject) => {
    if (!request) return reject(new Error(`Nobody answers ${type}`));
    const succeed = response => resolve(response.GetJsObject() ?? {});
    const fail = error => {
      reject(Object.assign(new Error(`${type}: ${error.Status}`), {status: error.Status}));
      return true;
    };
    if (method === 'GET') {
      for (const [name, value] of Object.entries(fields)) request.Query(name, value);
      return request.Get(succeed, fail);
    }
    request.PerformJs(method, {$type: type, ...fields}, succeed, fail, type);
  });
}

// Who has been signed in for long may have been forgotten meanwhile.
async function callWorld(name, method, fields) {
  const unauthorized = 401;
  const once = () =>
    send(manager().Request('world', name, true), method, `orvane.zarn.world.Api${name}.${method.toLowerCase()}.req`, fields);
  try {
    return await once();
  } catch (error) {
    if (error.status !== unauthorized || !await manager().SignInAnewAsync()) throw error;
    return once();
  }
}

module.exports = {
  isOffered: () => CS.LocaleLoader.HasServices(),
  isOnline: () => manager().ConnectionStatus === CS.ConnectionStatus.Online,
  // Services that answer late would take the player out of a fight.
  playOffline() {
    manager().StopCommunication();
    flow.enter('SceneLobby');
  },

  // Of the world service.
  get: (name, fields = {}) => callWorld(name, 'GET', fields),
  post: (name, fields = {}) => callWorld(name, 'POST', fields),
  announcements: async lang =>
    (await send(manager().Request('announce', 'announcement'), 'GET', 'orvane.orvservice.announce.ApiAnnouncementRequest', {lang}))
      .announcements ?? [],
};
