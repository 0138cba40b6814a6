const FensMode = require('GamePlay/Battle/FensMode').default;
const pair = require('GamePlay/Battle/pair');

const reach = {x: 18, y: 10};  // as far as the picture holds both

// Two go through the fens. The first leads the way.
exports.default = class CouchFensMode extends pair(FensMode) {
  comfort = 'couch.fallen';

  die(dead) {
    super.die(dead);
    this.follow();
  }

  helpUp() {
    super.helpUp();
    this.follow();
  }

  // Rooms wake and the map moves around who still stands.
  follow() { this.battle.PlayerSelf = this.standing[0] ?? this.hero; }

  // Who travels has the other beside him there.
  arrive() {
    const {x, y} = this.battle.PlayerSelf.Position;
    for (const hero of this.standing) if (hero !== this.battle.PlayerSelf) hero.PositionFp = CS.BattleUtils.GetFp2ForTS(x - pair.beside, y);
    super.arrive();
  }

  // Films show both. Whoever is behind comes first, and the camera with him.
  isFollowed() {
    if (super.isFollowed()) return true;
    if (this.standing.length === 2) this.partner.PositionFp = this.hero.PositionFp;
    return false;
  }

  // The leader may go on alone; then the other comes after him.
  keepTogether() {
    super.keepTogether([this.partner]);
    const [leader, other] = this.team.map(hero => hero.Position);
    const isAway = Math.abs(leader.x - other.x) > reach.x || Math.abs(leader.y - other.y) > reach.y;
    if (!isAway || this.standing.length < 2) return;
    this.partner.PositionFp = this.hero.PositionFp;
    this.callBack();
  }
};
