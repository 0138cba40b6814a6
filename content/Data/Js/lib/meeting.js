// A short film shows what a stumper can do, when the hero meets the first one.

const book = require('lib/book');
const narrator = require('lib/narrator');

const film = 'Meeting';
const lens = {aboveGround: 1.3, nearer: 9};
const films = () => CS.CustomTimeline.CinemaManager.Instance;

const isShown = () => Boolean(films()?.IsCinemaExist(film));
function skip() { if (isShown()) films().StopCinema(film); }

// The film moves the camera along the rail's size: from wherever it is to between the two. What the screen's shape adds
// comes on top.
function layRail(rail, hero, stumper) {
  const camera = CS.CameraDirector.Cur;
  if (!camera) return;
  const {position} = camera.transform, {x, y} = hero.Position;
  const from = new CS.Vector3(position.x, position.y - camera.m_adaptScreenYRelative, position.z / camera.m_adaptScreenZScale);
  rail.position = from;
  rail.localScale = new CS.Vector3((x + stumper.Position.x) / 2 - from.x, y + lens.aboveGround - from.y, lens.nearer);
}

function show(hero, stumper) {
  stumper.TagMgr.AppendTag('met');
  const cinema = films(), control = cinema.LoadCinema(film, true);
  if (!control) return;
  layRail(control.transform.Find('Rail'), hero, stumper);
  narrator.interrupt('film');
  const hear = (name, told) => { if (name === 'CsCinema') book.meet(+told.split(' ')[2]); };
  CS.JsManager.Instance.OnCsEvent.add(hear);
  const goOn = () => {
    cinema.FinishCallback.remove(goOn);
    CS.JsManager.Instance.OnCsEvent.remove(hear);
    narrator.goOn('film');
  };
  cinema.FinishCallback.add(goOn);
  cinema.InitCinemaControl(film);
  cinema.InitCinemaDirector(film);
  cinema.PlayCinema(film);
}

module.exports = {isShown, skip, show};
