#pragma once

#include "engine/core/Component.h"
#include "game/core/maths/Springs.h"

#include <memory>
#include <vector>

class ResourceLoader_MusicManager;

namespace engine
{
class AudioClip;
class AudioSource;
} // namespace engine

// Background music of menus, lobby and match. Callers don't start tracks but request a type of music; twice a second
// the manager compares the requests with what is playing, and fades to another track if needed. Battle music has
// priority over ambient music. The manager of a new scene replaces the previous one.
class MusicManager : public engine::Component
{
public:
	using Clips = std::vector<std::shared_ptr<engine::AudioClip>>;

	enum class MusicType : int
	{
		None = 0,
		Ambient = 1,
		BattleLow = 2,
		BattleHigh = 3
	};

	// --- Requests ---
	static bool PlayAmbientMusic(MusicType inType);
	static bool PlayBattleMusic(MusicType inType);
	// Requests the low battle music if there is no high one. Does nothing without a manager.
	static void ForcePlayBattleMusic(bool inIsHigh);
	// Falls back to the ambient music.
	static void StopBattleMusic();
	// Starts to fade out immediately, also if battle music is playing.
	static void StopAmbientMusic();
	// Fades out at the manager's next check.
	static void StopAmbientMusicLazy();

	// Ducks the music for that many seconds, so that other sounds can be heard.
	static void Duck(float inSeconds);

	static void DestroyMusicManager();
	// Whether the music is loaded.
	static bool IsReady() { return s_IsReady; }
	static bool IsPlayingBattleMusic();
	static bool IsPlayingBattleMusic(MusicType inType);
	static MusicType SelectMusicToPlay();

	static int GetNextIndex(int inIndex, int inLength) { return inIndex + 1 < inLength ? inIndex + 1 : 0; }
	// Returns nullptr if inIndex is past the end.
	static std::shared_ptr<engine::AudioClip> GetAudioClip(const Clips& inList, int inIndex);

	bool CanPlayBattleLow() const { return !m_BattleLow.empty(); }
	bool CanPlayBattleHigh() const { return !m_BattleHigh.empty(); }
	static bool IsMusicPlaying() { return s_ActuallyPlaying != MusicType::None; }
	// Selects the battle music by the number of fighters: low for a few, high for many.
	void OnBattleUpdate(int inCombatants);
	bool CanPlayBigBattleMusic(int inCombatants) const;

	// Adds a track. nullptr is a silent one.
	void AddClip(MusicType inType, std::shared_ptr<engine::AudioClip> inClip);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Whether a volume that changes by inDelta per step has reached the target.
	static bool IsTargetVolumeReached(float inTarget, float inActual, float inDelta);

private:
	struct Playlist
	{
		Clips* List = nullptr;
		int* Current = nullptr;
	};

	engine::Task TakeOver();
	engine::Task PlayMusic();
	engine::Task ChangeMusic(MusicType inType, int inTaskId);
	engine::Task ChangeVolumeTo(bool inIsFadingIn, float inSeconds, int inTaskId);
	engine::Task DuckUntil(double inTime, int inTaskId);
	engine::Task StopBattleMusicLater(int inTaskId);

	Playlist PlaylistOf(MusicType inType);
	std::shared_ptr<engine::AudioClip> NextClip(MusicType inType);
	void ApplyVolume();

	Clips m_Ambient;
	Clips m_BattleLow;
	Clips m_BattleHigh;
	int m_TensionCount = 2;
	int m_BigBattleCountMin = 4;
	int m_BigBattleCountMax = 6;
	float m_MusicFadeInDuration = 1.0f;
	float m_MusicFadeOutDuration = 3.0f;
	float m_VolumeMultiplier = 1.0f;

	bool m_WantToRun = false;
	engine::TaskHandle m_Loop;
	engine::Ref<engine::AudioSource> m_MusicAudioSource;
	engine::Ref<ResourceLoader_MusicManager> m_ResourceLoader;
	Springs::Linear::FloatSpring m_VolumeSpring{1.0f, 0.0f, 0.0f, -1.0f};
	int m_CurrentAmbient = 0;
	int m_CurrentBattleLow = 0;
	int m_CurrentBattleHigh = 0;
	float m_DuckAmount = 0.0f; // 0: full volume, 1: fully ducked
	int m_DuckTaskID = 0;
	int m_TaskID = 0;
	int m_StopBattleMusicTaskID = 0;
	int m_CombatantsInBattle = 0;

	static inline MusicType s_AmbientCategoryID = MusicType::Ambient;
	static inline MusicType s_BattleCategoryID = MusicType::None;
	static inline MusicType s_ActuallyPlaying = MusicType::None;
	static inline bool s_IsReady = false;
	static inline engine::Ref<MusicManager> s_Newest; // may still wait for its predecessor's end
	static inline engine::Ref<MusicManager> s_This;
};

class MusicManager_Wrapper final : public MusicManager
{
};

// Routes the audio source on the same object to the music group, so that the music volume applies to it.
class MusicVolume final : public engine::Component
{
public:
	void HandleStarted() override;
};
