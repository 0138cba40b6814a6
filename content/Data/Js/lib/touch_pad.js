// The buttons on the screen, a controller like any other.

const {Element, Package} = CS.Plexin;
const {EInputSource} = CS.GameInputManager;

const names = ['Left', 'Right', 'Attack', 'Jump', 'Dash', 'Skill'];

let controller;

function connect() {
  if (controller?.isConnected) return;
  const elements = names.map((name, id) => Object.assign(new Element(), {name, id}));
  controller = Package.Instance().CreateCustomController('Touch', elements);
}

// Belongs to a window with these buttons below `root`. They show while the player plays by touch.
exports.TouchPad = class TouchPad {
  constructor(root) {
    connect();
    this.root = root.gameObject;
    this.buttons = names.map(name => root.Find(name).GetComponent(CS.Selectable));
  }

  update() {
    const source = CS.GameInputManager.Instance.InputSource;
    this.root.SetActive(source === EInputSource.TouchScreen || source === EInputSource.Custom);
    this.buttons.forEach((button, id) => controller.SetButton(id, button.state === CS.Selectable.State.Pressed));
  }

  release() { controller.ReleaseAll(); }
};
