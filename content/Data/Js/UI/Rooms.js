const {TipsWindow} = require('lib/tips_window');
const {fill} = require('lib/window');

const room = () => CS.PvpWaitLogic.Instance;
const secondsBetween = 3;  // two questions for the list

// The rooms of the lobby. Players go where their friends wait.
exports.default = class Rooms extends TipsWindow {
  isMenu = false;
  texts = {'Panel/Title': 'rooms.title', Back: 'settings.back'};
  clicks = {Back: 'leave'};

  setup() {
    super.setup();
    this.list = this.find('Panel/List/Rooms').GetComponent(CS.Moxa.UI.VerticalLayoutGroupCycle);
    this.list.onPopulateChild = (row, place) => this.showRoom(row.transform, place);
    for (const row of this.list.GetComponentsInChildren(CS.Button, true)) row.onClick.add(() => this.enter(row.name));
  }

  open() {
    this.rooms = [];
    this.shown = {};  // the room that each row shows
    this.left = 0;
    this.here = room()?.m_RoomID;
    super.open();
    this.list.SetSize(0);
    this.hold(true);
  }

  close() { this.hold(false); }

  // Keys that choose here would lead the hero, too.
  hold(isHeld) { CS.GameInputManager.Instance?.SetActorActionLock(CS.Moxa.Input.LockFlag.SpecialLogic, isHeld); }

  update(seconds) {
    super.update(seconds);
    if (!room()) return;
    if (room().m_RoomID !== this.here) return this.leave();
    this.left -= seconds;
    if (this.left <= 0) {
      this.left = secondsBetween;
      room().RequestRoomList();
    }
    this.showRooms(room().m_roomList.map(({Roomid, UserNum, MaxNum}) => ({id: Roomid, players: UserNum, most: MaxNum})));
  }

  // The list is empty until the answer comes.
  showRooms(rooms) {
    if (rooms.length === 0 || JSON.stringify(rooms) === JSON.stringify(this.rooms)) return;
    this.rooms = rooms;
    this.list.SetSize(rooms.length);
  }

  showRoom(row, place) {
    const {id, players, most} = this.rooms[place];
    this.shown[row.name] = id;
    row.Find('Label').GetComponent(CS.Label).text = fill('rooms.room', id, players, most);
    row.GetComponent(CS.Button).interactable = id !== this.here;
  }

  enter(row) { room()?.RequestRoomSwitch(this.shown[row]); }
};
