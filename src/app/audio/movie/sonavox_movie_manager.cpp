/*
 * Keeps the catalogue of movies, their subtitles and the players that show them. The catalogue is
 * read a frame after the start, and until then every lookup comes back empty or with -1. Each
 * GetPlayer makes a new player, which belongs to the caller until ReturnPlayer. A returned player
 * may need time to stop, so Update tries again each frame until it can be disposed of. The members
 * that look up a movie take either its plain name or, with realName set, the name already
 * resolved.
 */
#include "app/audio/movie/sonavox_movie_manager.h"

#include "app/audio/movie/subtitle_collection.h"
#include "engine/audio/media_file.h"
#include "engine/audio/movie_player.h"
#include "engine/core/damaged_files.h"
#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/locale/localization_manager.h"
#include "framework/native/criteria.h"
#include "host/settings/settings_manager.h"

namespace zarn::Moxa::Sonavox {

using Asset::AssetManagerBase;
using Debug::LogTool;
using Localization::LocalizationManager;

namespace {

constexpr const char* logTag = "Sonavox";
constexpr const char* cataloguePath = "Movie/MovieData.d";
constexpr const char* keyPath = "Data/MovieKey";

}  // namespace

// ---- Start and end

void SonavoxMovieManager::InitSingleton() {
  // Runs on after this method has returned, so nothing here may count on the catalogue.
  StartCoroutine(LoadCatalogue());
  if (const auto assets = AssetManagerBase::Instance()) {
    m_subtitleData = assets->LoadAsset<SubtitleCollection>("Data/SubtitleCollection", this);
    if (m_subtitleData) m_subtitleData->Load();
  }
  if (EnableEncryption) InitEncryptionConfig();
  const Ptr<GameObject> library = GameObject::Find("LibraryInitializer");
  const Ptr<MovieLimit> limit = library ? library->GetComponent<MovieLimit>() : nullptr;
  // Without the object or its component the default of MovieLimit counts.
  m_maxLink = limit ? limit->maxEntries : MovieLimit().maxEntries;
}

Routine SonavoxMovieManager::LoadCatalogue() {
  co_await WaitNextFrame();
  const auto assets = AssetManagerBase::Instance();
  const std::optional<std::string> text = assets ? assets->LoadRawText(cataloguePath) : std::nullopt;
  // Without the text m_movieCollection stays empty and no movie is found, but the manager still
  // works.
  if (!text) co_return;
  const Ref<LocalizationManager> texts = LocalizationManager::Instance();
  // The choice is read only when there is a settings manager; otherwise the movies for phones
  // aren't used.
  const bool isMobile = SettingsManager::Instance() && Criteria::UseMobileUI;
  try {
    m_movieCollection = MovieJsonData::Parse(*text, texts ? texts->Language() : "common", isMobile ? "Mobile" : "");
  } catch (const JsonError& error) {
    // A file that can't be parsed is reported instead of ending the game, and the catalogue stays
    // empty.
    DamagedFiles::Report(assets->FindRawFile(cataloguePath), error.what());
  }
}

void SonavoxMovieManager::UninitSingleton() {
  // Disposes directly instead of going through tryReleasePlayer, which may leave a player for
  // later and takes entries out of the list that is being walked.
  for (const Ref<PlayerEx>& player : m_players) Dispose(*player);
  m_players.clear();
}

void SonavoxMovieManager::InitEncryptionConfig() {
  const auto assets = AssetManagerBase::Instance();
  // A line break at the end of the text would otherwise become part of the key.
  MediaFile::key = Trim((assets ? assets->GetText(keyPath) : std::nullopt).value_or(""));
}

// ---- Players

Ref<PlayerEx> SonavoxMovieManager::GetPlayer() {
  // Null when players are turned off or the limit is reached, so callers have to check.
  const Ref<PlayerEx> player = m_enable ? CreatePlayer() : nullptr;
  // Without this the next Update would take the player for a returned one and release it.
  if (player) player->InUse = true;
  return player;
}

void SonavoxMovieManager::ReturnPlayer(Ref<PlayerEx> player) {
  if (!player) return;
  player->InUse = false;
  // If it can't stop at once it stays in m_players, no longer in use, and Update goes on trying.
  tryReleasePlayer(player);
}

Ref<PlayerEx> SonavoxMovieManager::CreatePlayer() {
  if (m_players.Count() > m_maxLink) {
    LogTool::LogError(logTag, Format("max link count reached.{0}", m_maxLink));
    return nullptr;
  }
  const auto player = MakeRef<PlayerEx>();
  player->Player = MakeRef<MoviePlayer>();
  player->Holder = GameObject::Create("PlayerHolder");
  player->Holder->transform().SetParent(PoolPlayer ? PoolPlayer : Ptr<Transform>(&transform()), false);
  if (MaterialMovieScene) {
    // A copy for each player, so that the settings below don't change the shared material.
    player->Material = MakeRef<zarn::Material>(*MaterialMovieScene);
    player->Material->SetInt("_ZWriteMode", 0);
    player->Material->SetInt("_CullMode", 0);
  }
  m_players.push_back(player);
  return player;
}

// True when the player is gone, false when it is still stopping. The reference is taken by value
// on purpose: Update passes an element of m_players, and the player must outlive its removal from
// there.
bool SonavoxMovieManager::tryReleasePlayer(Ref<PlayerEx> player) {
  if (!player || !player->Player) return true;
  MoviePlayer& movie = *player->Player;
  // A player that has failed is disposed of without stopping it first.
  if (movie.status() != MovieStatus::Error) {
    if (movie.status() != MovieStatus::Stopped && movie.status() != MovieStatus::Stopping) movie.Stop();
    // Gives a stopping player the chance to finish now; otherwise the call has to be repeated in a
    // later frame.
    if (movie.status() == MovieStatus::Stopping) movie.Update();
    if (movie.status() != MovieStatus::Stopped) return false;
  }
  for (size_t i = m_players.size(); i-- > 0;) {
    if (m_players[i].Get() == player.Get()) m_players.RemoveAt(i);
  }
  Dispose(*player);
  return true;
}

void SonavoxMovieManager::Dispose(PlayerEx& player) {
  if (player.Player) player.Player->Dispose();
  // A second attempt to release the same player sees the null and returns at once.
  player.Player = nullptr;
  player.Material = nullptr;
  NamedObject::Destroy(player.Holder);
}

void SonavoxMovieManager::Update() {
  // Backwards, because a release removes the entry and moves the later ones down.
  for (size_t i = m_players.size(); i-- > 0;) {
    if (!m_players[i]->InUse) tryReleasePlayer(m_players[i]);
  }
}

// ---- Movies

std::optional<std::string> SonavoxMovieManager::GetMovieRealName(const std::string& name) const {
  return m_movieCollection ? m_movieCollection->GetMovieRealName(name) : std::nullopt;
}

const MovieLingualData* SonavoxMovieManager::FindFile(const std::string& name, bool realName) const {
  // A resolved name is used as it is; a plain one is looked up first and may give nothing.
  const std::optional<std::string> file = realName ? name : GetMovieRealName(name);
  return file && m_movieCollection ? m_movieCollection->FindFile(*file) : nullptr;
}

float SonavoxMovieManager::GetMovieDuration(const std::string& name, bool realName) const {
  const MovieLingualData* file = FindFile(name, realName);
  return file != nullptr ? file->Duration : -1;
}
int32_t SonavoxMovieManager::GetMovieSize(const std::string& name, bool realName) const {
  const MovieLingualData* file = FindFile(name, realName);
  // -1 is an unknown movie, while 0 is one whose file isn't there. Callers that need a playable
  // movie have to test for more than 0.
  return file != nullptr ? file->Size : -1;
}
int32_t SonavoxMovieManager::GetMovieFPS(const std::string& name, bool realName) const {
  const MovieLingualData* file = FindFile(name, realName);
  return file != nullptr ? file->FPS : -1;
}
Vector2 SonavoxMovieManager::GetMovieWH(const std::string& name, bool realName) const {
  const MovieLingualData* file = FindFile(name, realName);
  // An unknown movie gives a zero size, which FixSize takes as a sign to leave the target alone.
  return file != nullptr ? Vector2{static_cast<float>(file->W), static_cast<float>(file->H)} : Vector2{};
}

List<std::string> SonavoxMovieManager::GetAllMovies() const {
  List<std::string> names;
  if (!m_movieCollection) return names;
  for (const MovieInfo& movie : m_movieCollection->List) names.push_back(movie.Name);
  return names;
}

Ref<SubtitleData> SonavoxMovieManager::GetSubtitleData(const std::string& name) const {
  return m_subtitleData ? m_subtitleData->GetSubtitleData(name) : nullptr;
}

}  // namespace zarn::Moxa::Sonavox
