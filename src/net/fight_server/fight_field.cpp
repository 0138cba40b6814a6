/*
 * Carries a room from its creation through login, loading and the running match to its stop.
 * FieldInfo and tokens list the fighters by index, while _fighters maps each id to the client that
 * now acts for it, and the status of that client decides what it is told and whether others wait
 * for it. A login leads to loading reports, and once nobody is left to wait for, StartLockstep
 * begins the frames. Lost connections are queued and dealt with on a later update, so a fighter
 * can slip back in. Methods that find a reason to end only set CloseReason; StopLockstep then
 * clears everything, and FieldInfo is null from there on. Nothing here locks, so all calls must
 * come from one thread.
 */
#include "net/fight_server/fight_field.h"

#include <random>

#include "LsApi.pb.h"
#include "net/fight_server/server_log.h"
#include "net/transport/message_body.h"

namespace zarn::FightServer {

namespace fight = ::orvane::orvservice::fight;
using EClient = FightClient::EStatus;

namespace {

// 0 would make every draw of the battle the lowest one.
int64_t RandomSeed() {
  std::random_device device;
  return std::uniform_int_distribution<int64_t>(1, 99'999)(device);
}

constexpr size_t mostOpenSteps = 100;  // of one fighter
constexpr int64_t silenceMs = 3000;  // a client that is there says something each second
constexpr int32_t patienceBeforeStartMs = 5000;  // all others stand still, and who was lost may come back to the match

}  // namespace

// The tokens must be in the order of the request's fighters, at least one for each, because one
// index serves both lists. The members are initialised in the order of their declaration, not of
// this list, so settings and FieldId have to stay declared before the members that are built from
// them.
FightField::FightField(const fight::ApiCreateFieldPostReq& request, std::vector<std::string> ofFighters, FieldSettings given)
    : FieldId(request.specify_fieldid()),
      tokens(std::move(ofFighters)),
      settings(std::move(given)),
      _maxHashErrNtyCount(request.max_hasherrnty_count()),
      FieldInfo(std::make_unique<fight::FieldInfo>()),
      isGathering(request.fighters_bring_data()),
      _createTimestamp(settings.now()),
      _broadcastFrame(std::make_unique<fight::BroadcastFrame>()),
      _frames(std::make_unique<fight::FrameInFile>()),
      files(settings.saveFileDir, FieldId, request.save_frame_per_file_count()),
      _hashChecker(request.fighter_infos_size(),
                   [this](uint32_t frameSeq, const std::vector<HashCheckEntry>& all) { OnHashError(frameSeq, all); }) {
  FieldInfo->set_id(FieldId);
  *FieldInfo->mutable_fighter_infos() = request.fighter_infos();
  FieldInfo->set_open_hashcheck(request.open_hash_check());
  FieldInfo->set_frame_interval_ms(request.frame_interval_ms());
  FieldInfo->set_max_lifetime_secs(request.max_lifetime_secs());
  FieldInfo->set_random_seed(RandomSeed());
  // Every seat starts with a placeholder of status None, so a lookup in _fighters never yields a
  // null client.
  for (const fight::FighterInfo& fighter : request.fighter_infos()) {
    _fighters.insert_or_assign(fighter.id(), std::make_shared<FightClient>());
  }
  // The one frame that ComingFrame hands out. It is cleared and filled again, never replaced.
  _broadcastFrame->add_framelist();
  // Without a gathering time gatheringEnds stays 0, which also means that no seat is ever dropped
  // and whoever leaves early is awaited again.
  if (request.gathering_ms() > 0) gatheringEnds = _createTimestamp + request.gathering_ms();
}

// Defined here because the header only declares the message types that the unique_ptr members own,
// and deleting them needs the full types.
FightField::~FightField() = default;

// Compares the object, not only the id: once another connection has logged in for the fighter, the
// earlier one fails here though it still carries the same id.
bool FightField::IsRegistered(const FightClient& client) const {
  const ClientPtr* registered = _fighters.Find(client.FighterId);
  return registered != nullptr && registered->get() == &client;
}

int32_t FightField::IndexOf(const std::string& fighterId) const {
  for (int32_t i = 0; i < FieldInfo->fighter_infos_size(); ++i) {
    if (FieldInfo->fighter_infos(i).id() == fighterId) return i;
  }
  return -1;
}

// Packs once for all receivers. The comparison relies on the order of the status values, so a new
// status must be put where its rank belongs.
void FightField::BroadcastByStatus(int32_t msgId, const google::protobuf::MessageLite& message, EClient lowest) const {
  const std::vector<uint8_t> pack = NetModule::Pack(msgId, message);
  for (const auto& [id, client] : _fighters) {
    if (client->Status >= lowest) client->SendPacked(pack);
  }
}

void FightField::TellOnlineStatus(const std::string& fighterId, fight::OnlineStatus status) const {
  fight::FighterNtf notice;
  notice.set_fighterid(fighterId);
  notice.set_onlinestatus(status);
  BroadcastByStatus(fight::MSG_FighterNty, notice, EClient::Started);
}

// The frames tell it too, so that it happens in the same step for all, also for those who get them later.
void FightField::NoteGone(const std::string& fighterId) {
  // Before the start there are no frames to tell it. StartLockstep makes up for it by calling this
  // for everybody who is missing by then.
  if (_status != EStatus::Start) return;
  const int32_t index = IndexOf(fighterId);
  // The set allows one mark for each absence, so a fighter who is lost and then quits isn't
  // written twice.
  if (gone.insert(index).second) WriteGone(index);
}

// An input without content, which no fighter can send
void FightField::WriteGone(int32_t index) const {
  ComingFrame().add_inputs()->set_fighter_idx(static_cast<uint32_t>(index));
}

bool FightField::HasPart(const std::string& fighterId) const { return _fighters.Find(fighterId) != nullptr; }

bool FightField::Awaits(const std::string& fighterId) const {
  const ClientPtr* client = _fighters.Find(fighterId);
  return isGathering && client != nullptr && (*client)->Status == EClient::None;
}

// With the limit of 3000 ms, a client last heard at 10000 still counts at 12999 and no longer at
// 13000.
bool FightField::Hears(const std::string& fighterId) const {
  const ClientPtr* client = _fighters.Find(fighterId);
  return client != nullptr && (*client)->IsConnected() && settings.now() - (*client)->HeardAt < silenceMs;
}

// While gathering, being there is enough; afterwards the fighter must have loaded. One without
// connection is waited for until its delay has run out and it becomes Offline.
bool FightField::WaitsFor(const std::string& fighterId) const {
  const ClientPtr* client = _fighters.Find(fighterId);
  if (_status != EStatus::Init || client == nullptr || (*client)->Status == EClient::Offline) return false;
  return !(*client)->IsConnected() || (*client)->Status < (isGathering ? EClient::Joined : EClient::Ready);
}

void FightField::Admit(const std::string& fighterId, const std::string& token) {
  if (Awaits(fighterId)) tokens[static_cast<size_t>(IndexOf(fighterId))] = token;
}

fight::LsErr FightField::HandleLogin(const fight::LoginReq& request, const ClientPtr& client) {
  const std::string& fighterId = request.fighter_id();
  // Has to come first: a stopped room has no FieldInfo, and IndexOf reads it.
  if (_status > EStatus::Start) {
    SvrErr("fighter:{0}, login field:{1} err, status:{2}", fighterId, FieldId, static_cast<int32_t>(_status));
    return fight::E_FieldStop;
  }
  const int32_t index = IndexOf(fighterId);
  const std::string token = index < 0 ? "" : tokens[static_cast<size_t>(index)];
  // An unknown id, a wrong token and a fighter who has quit all end up as null here; the last one
  // still has a token, but no entry in _fighters.
  ClientPtr* const registered = token.empty() || request.token() != token ? nullptr : _fighters.Find(fighterId);
  // A connection that already acts for a fighter can't take a second seat, here or in another
  // room. Logging in again as the same fighter in the same room is allowed.
  const bool isSomebodyElse = client->Field && client->Field->IsRegistered(*client) &&
                              (client->Field.get() != this || client->FighterId != fighterId);
  if (registered == nullptr || isSomebodyElse) {
    SvrErr("fighter:{0}, login fight err, not in _fieldInfo", fighterId);
    return fight::E_NotLogin;
  }
  const ClientPtr before = *registered;
  if (before->Status == EClient::Offline) {
    // The flag is only asked for once the delay after a loss has run out. Whoever is back sooner
    // is not Offline yet and passes without it.
    if (!request.reconnect()) {
      SvrWarn("fighter:{0} join field:{1} err, can not reconnect without reconnect flag", fighterId, FieldId);
      return fight::E_CanNotReconnect;
    }
    TellOnlineStatus(fighterId, fight::EOS_Online);
    client->ReconnectCount = before->ReconnectCount + 1;
  } else if (before->Status == EClient::None) {
    // A seat that was vacated while gathering has status None again, so the same fighter can come
    // through here more than once.
    _hashChecker.AddToCheck(fighterId);
  } else if (before != client) {
    // The connection was lost, but its delay still runs: the others may have been told that the
    // fighter is silent, and this takes it back.
    if (!before->IsConnected()) TellOnlineStatus(fighterId, fight::EOS_Online);
    before->SendMsg(fight::MSG_OtherLogin, fight::OtherLoginNty());
  }
  client->IdxInFieldInfo = static_cast<uint32_t>(index);
  client->TakeOver(*before);
  // Also in a running match the new connection starts over at Joined. It gets no broadcast frames
  // until it has loaded or asked for frames.
  client->Status = EClient::Joined;
  client->LoadingProg = 0;
  client->FighterId = fighterId;
  client->Field = shared_from_this();
  *registered = client;
  // Later the data would reach only those who log in after it, since the others have already had
  // their answer.
  if (isGathering && !request.user_data().empty()) {
    FieldInfo->mutable_fighter_infos(index)->set_user_data(request.user_data());
  }

  if (_status == EStatus::Start) FieldInfo->set_now_frame_seq(_frameSeq);
  // Calls off the closing that was planned when the last fighter went offline.
  _delayDestroyFieldTime = 0;
  SvrInfo("fighter:{0}, login fight fieldID:{1}", fighterId, FieldId);
  // While gathering, the answer is held back: the login that fills the last seat makes
  // EndGathering answer everybody, this client included, so it must not be answered here as well.
  if (isGathering) EndGathering();
  else AnswerLogin(*client);
  return fight::E_OK;
}

void FightField::AnswerLogin(FightClient& client) const {
  fight::LoginRsp answer;
  *answer.mutable_field_info() = *FieldInfo;
  client.SendMsg(fight::MSG_Login, answer);
}

// Only seats of status None hold this up. With Joined, Offline and None nothing happens; once the
// third has joined or was dropped, the first gets its answer and the Offline one is passed over.
void FightField::EndGathering() {
  const auto isAwaited = [](const auto& fighter) { return fighter.second->Status == EClient::None; };
  if (!isGathering || std::ranges::any_of(_fighters, isAwaited)) return;
  isGathering = false;
  for (const auto& [id, client] : _fighters) {
    if (client->Status == EClient::Joined) AnswerLogin(*client);
  }
  // When all seats were dropped or all fighters are offline there is nobody to play, and the room
  // closes.
  if (const fight::FieldCloseReason reason = NeedClose(); reason != fight::E_FCR_None) CloseReason = reason;
}

// As if it had never been made for him: nobody has learned of it yet.
void FightField::GatherWithout(const std::string& fighterId) {
  if (gatheringEnds == 0 || !Awaits(fighterId)) return;
  // The index must be found before the entry leaves FieldInfo, and tokens and fighter_infos must
  // lose the same one, or later fighters would be checked against the wrong token.
  const int32_t index = IndexOf(fighterId);
  _fighters.erase(fighterId);
  tokens.erase(tokens.begin() + index);
  FieldInfo->mutable_fighter_infos()->DeleteSubrange(index, 1);
  // Those behind the gap move up: of A, B and C, when B is dropped, C goes from 2 to 1. Indexes
  // kept in gone and in the loading steps need no such care, since both are empty until the match
  // runs.
  for (const auto& [id, client] : _fighters) client->IdxInFieldInfo = static_cast<uint32_t>(IndexOf(id));
  EndGathering();
}

void FightField::GatherNoLonger() {
  // A copy, because GatherWithout removes entries from the list that this loop would otherwise
  // walk over.
  const auto fighters = FieldInfo->fighter_infos();
  for (const fight::FighterInfo& fighter : fighters) GatherWithout(fighter.id());
}

// Before the match a report can complete the room and start it for all; in a running match it lets
// only this client in.
fight::LsErr FightField::HandleLoading(const ClientPtr& client, int32_t progress) {
  if (!IsRegistered(*client)) {
    SvrErr("fighter:{0}, loading fight err, not login", client->FighterId);
    return fight::E_NotInThisField;
  }
  // Repeated reports after 100 change nothing. A login or going offline sets the progress back to
  // 0, so the next loading counts again.
  if (client->LoadingProg == 100 && client->Status >= EClient::Joined) return fight::E_OK;
  SvrInfo("fighter:{0}, loading fight, prog:{1}, status:{2}", client->FighterId, progress,
          static_cast<int32_t>(client->Status));
  // Only raises the status. A client that became Started by asking for frames stays so while it
  // reports, say, 50.
  if (client->Status <= EClient::Joined) client->Status = EClient::Loading;
  // A report of 120 is kept as 100 and one of -5 as 0. Ready takes at least 100; 99 is not enough.
  client->LoadingProg = std::clamp(progress, 0, 100);
  if (progress > 99) {
    client->Status = EClient::Ready;
    SvrInfo("fighter:{0}, loading fight, ready, inputSeq:{1}", client->FighterId, client->InputSeq);
  }
  if (_status == EStatus::Init) {
    BroadcastByStatus(fight::MSG_Loading, LoadingOfAll(), EClient::Started);
    if (IsReady()) StartLockstep("Normal");
  } else if (_status == EStatus::Start) {
    client->SendMsg(fight::MSG_Loading, LoadingOfAll());
    if (client->Status != EClient::Ready) return fight::E_OK;
    client->Status = EClient::Started;
    // Comes before the loop, so that the fighter isn't reported gone in the very frame it begins
    // with, and so that its next absence is marked anew.
    gone.erase(static_cast<int32_t>(client->IdxInFieldInfo));
    for (const int32_t index : gone) WriteGone(index);  // who doesn't run the earlier frames begins with this one
    fight::StartNtf start;
    // The number of the coming frame, which is the first one that the broadcast brings to this
    // client.
    start.set_nowserverframe(_frameSeq);
    // The last accepted number, as the client's next ones have to be above it.
    start.set_input_seq(client->InputSeq);
    client->SendMsg(fight::MSG_StartNty, start);
  }
  return fight::E_OK;
}

fight::LoadingNtf FightField::LoadingOfAll() const {
  fight::LoadingNtf notice;
  for (const auto& [id, client] : _fighters) {
    auto& one = *notice.add_prog_list();
    one.set_fighter_id(id);
    one.set_progress(client->LoadingProg);
  }
  return notice;
}

// Those who have quit or were lost are not waited for.
bool FightField::IsReady() const {
  // A room without any fighters counts as ready too, so callers that may have emptied it have to
  // look at CloseReason first.
  for (const auto& [id, client] : _fighters) {
    if (client->Status == EClient::Ready || client->Status == EClient::Offline) continue;
    SvrInfo("check ready: fighter:{0}, not ready", id);
    return false;
  }
  return true;
}

// Called when somebody drops out, since that one may have been the last to be waited for. Without
// the look at CloseReason, a room that everybody has left would begin a match.
void FightField::StartWithoutLost() {
  if (_status == EStatus::Init && CloseReason == fight::E_FCR_None && IsReady()) StartLockstep("a fighter is gone");
}

void FightField::StartLockstep(const char* reason) {
  SvrInfo("field beginLockstep, id:{0}, reason={1}", FieldId, reason);
  // Must be set before the loops: NoteGone writes nothing unless the match runs.
  _status = EStatus::Start;
  for (const auto& [id, client] : _fighters) {
    if (client->Status != EClient::Ready) continue;
    client->Status = EClient::Started;
    fight::StartNtf start;
    start.set_input_seq(client->InputSeq);
    client->SendMsg(fight::MSG_StartNty, start);
  }
  // Walks FieldInfo and not _fighters, because those who quit while loading are only left in the
  // former. The first loop has made the others Started, without which the notice would reach
  // nobody.
  for (const fight::FighterInfo& fighter : FieldInfo->fighter_infos()) {
    const ClientPtr* client = _fighters.Find(fighter.id());
    if (client != nullptr && (*client)->Status != EClient::Offline) continue;
    TellOnlineStatus(fighter.id(), fight::EOS_Offline);
    NoteGone(fighter.id());
  }
  // The first frame is due one interval later: with a start at 1000 and an interval of 50, not
  // before 1050.
  _nextFrameTickMs = settings.now() + FieldInfo->frame_interval_ms();
}

fight::LsErr FightField::HandleInGameLoading(const ClientPtr& client, const fight::InGameLoadingReq& request) {
  const std::string& fighterId = client->FighterId;
  SvrInfo("fighter:{0}, in game loading, step:{1}, prog:{2}", fighterId, request.step(), request.progress());
  if (!IsRegistered(*client)) {
    SvrErr("fighter:{0}, in game loading err, not login", fighterId);
    return fight::E_NotInThisField;
  }
  if (client->Status <= EClient::Offline) {
    SvrErr("fighter:{0}, in game loading err, fighter state:{1}", fighterId, static_cast<int32_t>(client->Status));
    return fight::E_NotLogin;
  }
  if (_status != EStatus::Start) {
    SvrErr("fighter:{0}, in game loading err, field state:{1}", fighterId, static_cast<int32_t>(_status));
    return fight::E_FieldStop;
  }
  InGameLoading* step = FindStep(request.step());
  // Here all fighters count, also those who are gone. A step that was finished without a lost
  // fighter is therefore not caught, and its next full report goes through the check again.
  if (step != nullptr && std::ranges::all_of(step->progs, [](int32_t progress) { return progress >= 100; })) {
    client->SendMsg(fight::MSG_InGameLoadingFinish, fight::InGameLoadingFinishNtf());
    SvrInfo("fighter:{0}, in game loading, meet already finish, step:{1}, prog:{2}", fighterId, request.step(),
            request.progress());
    return fight::E_OK;
  }
  if (step == nullptr) step = &OpenStep(request.step(), fighterId);
  // The index fits because the list of fighters no longer changes once gathering is over, and
  // steps are opened only after that. The pointer leads into the vector and holds only until a
  // step is added or removed.
  step->progs[client->IdxInFieldInfo] = request.progress();
  if (request.progress() <= 99) return fight::E_OK;
  SvrInfo("fighter:{0}, in game loading ready, step:{1}", fighterId, request.step());
  CheckInGameLoadingFinish(request.step(), "fighter_" + fighterId + "_ingameloading");
  return fight::E_OK;
}

FightField::InGameLoading* FightField::FindStep(const std::string& name) {
  const auto found = std::ranges::find(_inGameLoading, name, &InGameLoading::Step);
  return found == _inGameLoading.end() ? nullptr : &*found;
}

// Who opens steps without end loses the first of its own.
FightField::InGameLoading& FightField::OpenStep(const std::string& name, const std::string& fighterId) {
  const auto isOwn = [&](const InGameLoading& step) { return step.openedBy == fighterId; };
  // The 101st step of a fighter pushes out its oldest, as new ones are put at the end. Steps that
  // others have opened are not touched.
  if (static_cast<size_t>(std::ranges::count_if(_inGameLoading, isOwn)) >= mostOpenSteps) {
    _inGameLoading.erase(std::ranges::find_if(_inGameLoading, isOwn));
  }
  const auto fighters = static_cast<size_t>(FieldInfo->fighter_infos_size());
  return _inGameLoading.emplace_back(name, fighterId, std::vector<int32_t>(fighters));
}

// Without a name, of the step that was opened last.
void FightField::CheckInGameLoadingFinish(const std::string& name, const std::string& trigger) {
  if (NeedClose() != fight::E_FCR_None || _inGameLoading.empty()) return;
  const InGameLoading* step = FindStep(name);
  // A fighter's departure comes without a name, and may be what the latest step was waiting for.
  if (step == nullptr) step = &_inGameLoading.back();
  for (size_t i = 0; i < step->progs.size(); ++i) {
    const std::string& fighterId = FieldInfo->fighter_infos(static_cast<int>(i)).id();
    const ClientPtr* client = _fighters.Find(fighterId);
    // With 100, 40 and 100, the step waits as long as the second fighter is at least Joined, and
    // is finished once he has quit or is Offline.
    if (client == nullptr || (*client)->Status < EClient::Joined || step->progs[i] > 99) continue;  // gone, or done
    SvrInfo(
        "check inGameLoading finish, fighter:{0} inGameLoading not ready, fieldid:{1}, step:{2}, checkstep:{3}, trigger:{4}",
        fighterId, FieldId, name, step->Step, trigger);
    return;
  }
  SvrInfo("fighter in game loading finish, fieldid:{0}, step:{1}, checkstep:{2}, trigger:{3}", FieldId, name, step->Step,
          trigger);
  // The step stays in the list, so that late reports can still be answered. The notice can thus go
  // out again for the same step, for instance when somebody leaves afterwards.
  BroadcastByStatus(fight::MSG_InGameLoadingFinish, fight::InGameLoadingFinishNtf(), EClient::Started);
}

// Goes by status and not by connection: a fighter whose delay still runs keeps the room open. The
// room is empty only when all have quit or were dropped.
fight::FieldCloseReason FightField::NeedClose() const {
  if (_fighters.empty()) return fight::E_Normal;
  const bool isAnyThere =
      std::ranges::any_of(_fighters, [](const auto& one) { return one.second->Status >= EClient::Joined; });
  return isAnyThere ? fight::E_FCR_None : fight::E_AllFighterOffline;
}

void FightField::DelayOffline(const ClientPtr& client, int32_t delayMs) {
  // Before the match a delay of 30000 becomes 5000, and one of 2000 stays.
  if (_status == EStatus::Init) delayMs = std::min(delayMs, patienceBeforeStartMs);
  // The id of the connection goes along, so that OnOffline can tell whether the fighter has come
  // back over another one.
  if (_status != EStatus::Stop) _delayOffline.push_back({client->FighterId, client->ConnId, settings.now() + delayMs});
  SvrInfo("wait delay offline, fighter:{0}, connId{1}, fieldId:{2}", client->FighterId, client->ConnId, FieldId);
  client->Destroy();
  if (_status == EStatus::Start && IsRegistered(*client)) TellOnlineStatus(client->FighterId, fight::EOS_Silent);
}

void FightField::DealOffline() {
  const int64_t now = settings.now();
  // Takes as many rounds as there were entries, so each is seen once and those not yet due keep
  // their order. Looking at the front alone wouldn't do, since delays differ: with 500, 900 and
  // 700 at time 700, the first and the last are due.
  for (size_t left = _delayOffline.size(); left > 0; --left) {
    const OfflineClient lost = std::move(_delayOffline.front());
    _delayOffline.pop_front();
    if (lost.ExecTime > now) _delayOffline.push_back(lost);
    else OnOffline(lost);
  }
}

void FightField::OnOffline(const OfflineClient& lost) {
  const ClientPtr* registered = _fighters.Find(lost.FighterId);
  if (registered == nullptr) return SvrErr("fighter:{0}, offline fighter err, not login", lost.FighterId);
  FightClient& client = **registered;
  // Somebody else holds the seat by now, or the fighter is back over a newer connection; this old
  // loss must not put that one offline.
  if (client.ConnId != lost.ConnId) {
    return SvrInfo("fighter:{0}, connId:{1} not match {2}", lost.FighterId, client.ConnId, lost.ConnId);
  }
  SvrInfo("fighter:{0}, connId:{1}, disconnect", lost.FighterId, lost.ConnId);
  // Without a deadline the seat is simply free again. With one the fighter stays as Offline, which
  // no longer holds up the gathering.
  if (isGathering && gatheringEnds == 0) return Vacate(lost.FighterId);
  client.Status = EClient::Offline;
  client.LoadingProg = 0;
  if (isGathering) return EndGathering();
  NoteGone(lost.FighterId);
  const fight::FieldCloseReason reason = NeedClose();
  if (reason == fight::E_FCR_None) {
    CheckInGameLoadingFinish("", "fighter_" + lost.FighterId + "_offline");
    TellOnlineStatus(lost.FighterId, fight::EOS_Offline);
    StartWithoutLost();
  } else if (reason == fight::E_AllFighterOffline && settings.offlineDestroyFieldTimeoutMs > 0) {
    // With a timeout of 60000 and the last loss at 100000, a running match closes at the first
    // update from 160000 on, unless a login sets this to 0. Without a timeout it closes at once.
    _delayDestroyFieldTime = settings.now() + settings.offlineDestroyFieldTimeoutMs;
    SvrInfo("field:{0} mark delay destroy", FieldId);
  } else {
    CloseReason = reason;
  }
}

void FightField::HandleQuit(const ClientPtr& client) {
  if (!IsRegistered(*client)) return;
  const std::string fighterId = client->FighterId;
  SvrInfo("fighter:{0}, quit", fighterId);
  if (isGathering) {
    client->Destroy();
    // Vacate relies on the id being in _fighters, which the check for registration has made sure
    // of.
    return Vacate(fighterId);
  }
  // Comes before NeedClose, which would otherwise still count him. Unlike one who is Offline, he
  // can't log in again, because his seat is gone.
  _fighters.erase(fighterId);
  NoteGone(fighterId);
  if (const fight::FieldCloseReason reason = NeedClose(); reason != fight::E_FCR_None) CloseReason = reason;
  else CheckInGameLoadingFinish("", "fighter_" + fighterId + "_offline");
  // He may have been the last one who hadn't loaded.
  StartWithoutLost();
  client->Destroy();
}

// Whoever leaves before the match is awaited again, or somebody else in his place.
void FightField::Vacate(const std::string& fighterId) { *_fighters.Find(fighterId) = std::make_shared<FightClient>(); }

void FightField::StopLockstep(fight::FieldCloseReason reason, bool closeAllConn) {
  // Makes a second call harmless, as the first one ends by dropping FieldInfo.
  if (!FieldInfo) return;
  SvrInfo("field stopLockstep, id:{0}, reason:{1}", FieldId, fight::FieldCloseReason_Name(reason));
  fight::FieldClose notice;
  notice.set_fieldid(FieldId);
  notice.set_reason(reason);
  BroadcastByStatus(fight::MSG_FieldClose, notice, EClient::Joined);
  // Needs FieldInfo, which therefore goes last. Whoever is told gets references into the room and
  // has to copy what it wants to keep.
  if (settings.onFinish) settings.onFinish(*FieldInfo, _hashErrData.get());
  _status = EStatus::Stop;
  _hashChecker.OnDestroy();
  if (closeAllConn) {
    // Has to happen before the map is cleared, since the clients can't be reached through it
    // afterwards.
    for (const auto& [id, client] : _fighters) client->Destroy();
  }
  // Clients hold the room through Field and the room holds them here; letting go on this side
  // breaks the circle, so that both can be freed.
  _fighters.clear();
  _frames->Clear();
  _delayOffline.clear();
  _nextFrameTickMs = 0;
  files.DeleteAll();
  FieldInfo = nullptr;
}

}  // namespace zarn::FightServer
