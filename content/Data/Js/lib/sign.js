// Something in a room that asks whoever comes to it for a choice, once.

const events = require('lib/events');
const {translate} = require('lib/window');

const reach = {x: 0.9, y: 2};
const sight = {x: 16, y: 6};    // from here it is pointed to

exports.Sign = class Sign {
  constructor({event, x, y}, object) { Object.assign(this, {event, x, y, object}); }

  isWithin({x, y}, {Position: here}) { return Math.abs(this.x - here.x) <= x && Math.abs(this.y - here.y) <= y; }
  isReachedBy(hero) { return this.isWithin(reach, hero); }
  landmarksFor(hero) {
    return this.isWithin(sight, hero) ? [{place: this.object.position, text: translate(`event.${this.event}.name`), isHelp: true}] : [];
  }

  ask(mode) { return events.ask(mode, this.event); }

  // It stays, but glimmers no longer.
  dim() { this.object.Find('Glimmer').gameObject.SetActive(false); }
};
