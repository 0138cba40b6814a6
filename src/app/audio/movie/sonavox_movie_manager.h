#pragma once

#include <optional>
#include <string>

#include "app/audio/movie/movie_json_data.h"
#include "engine/core/routine.h"
#include "engine/scene/vectors.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {
class Material;
class MoviePlayer;
}

namespace zarn::Moxa::Sonavox {

class SubtitleCollection;
struct SubtitleData;

// A player of the engine, and what it paints on.
class PlayerEx : public Object {
 public:
  bool InUse = false;
  Ref<zarn::Material> Material;
  Ref<MoviePlayer> Player;
  Ptr<GameObject> Holder;          // bears the movie's name
  std::string LastMovieFile;
  bool MaterialAvailable = false;  // it shows a picture
};

// How many movies may play at a time. It stands on the object "LibraryInitializer".
class MovieLimit : public Component {
 public:
  int32_t maxEntries = 8;
};

// Knows all movies and their subtitles, and gives out players. Each serves once.
class SonavoxMovieManager : public Core::SingletonBehaviour<SonavoxMovieManager> {
 public:
  bool EnableEncryption = false;     // the build has a key; movies are called .e.usm
  Ptr<Component> initializer;        // for scripts
  Ptr<Transform> PoolPlayer;         // the players' objects stand below it
  Ref<Material> MaterialMovieScene;

  PROPERTY bool Enable() const { return m_enable; }
  void SetEnable(bool isOn) { m_enable = isOn; }  // off, there are no players

  Ref<PlayerEx> GetPlayer();
  void ReturnPlayer(Ref<PlayerEx> player);
  bool HaveFreePlayer() const { return m_players.Count() < m_maxLink; }
  Ref<PlayerEx> CreatePlayer();
  bool tryReleasePlayer(Ref<PlayerEx> player);  // false while it is still stopping

  // A movie's name leads to the real name of the file for this language and device. Those with `realName` take
  // either.
  std::optional<std::string> GetMovieRealName(const std::string& name) const;
  float GetMovieDuration(const std::string& name, bool realName) const;  // -1: there is none
  int32_t GetMovieSize(const std::string& name, bool realName) const;
  int32_t GetMovieFPS(const std::string& name, bool realName) const;
  Vector2 GetMovieWH(const std::string& name, bool realName) const;
  List<std::string> GetAllMovies() const;
  Ref<SubtitleData> GetSubtitleData(const std::string& name) const;

  static void InitEncryptionConfig();  // takes the key that came with the build

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  void Update() override;
  Routine LoadCatalogue();
  static void Dispose(PlayerEx& player);
  const MovieLingualData* FindFile(const std::string& name, bool realName) const;

  bool m_enable = true;
  int32_t m_maxLink = 0;
  List<Ref<PlayerEx>> m_players;
  std::optional<MovieJsonData> m_movieCollection;
  Ptr<SubtitleCollection> m_subtitleData;
};

}  // namespace zarn::Moxa::Sonavox
