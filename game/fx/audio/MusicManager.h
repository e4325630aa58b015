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

// What plays in menus, lobby and match. Nobody starts a track: one says which music is wanted, and the manager looks at
// the wishes twice a second and fades from one track to the next. A wish for battle music goes before one for ambient
// music. The manager of a new scene takes the place of the one before.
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

	// --- Wishes; they may be told without a manager ---
	static bool PlayAmbientMusic(MusicType inType);
	static bool PlayBattleMusic(MusicType inType);
	// The low one where there is no high one.
	static void ForcePlayBattleMusic(bool inIsHigh);
	// Falls back to the ambient music.
	static void StopBattleMusic();
	// Fades out whatever plays, and at once.
	static void StopAmbientMusic();
	// Fades out at the manager's next look.
	static void StopAmbientMusicLazy();

	// Something else is to be heard for so many seconds: what plays is quieter meanwhile.
	static void Duck(float inSeconds);

	static void DestroyMusicManager();
	// The music is loaded.
	static bool IsReady() { return s_IsReady; }
	static bool IsPlayingBattleMusic();
	static bool IsPlayingBattleMusic(MusicType inType);
	static MusicType SelectMusicToPlay();

	// Round and round.
	static int GetNextIndex(int inIndex, int inLength) { return inIndex + 1 < inLength ? inIndex + 1 : 0; }
	// None behind the list's end.
	static std::shared_ptr<engine::AudioClip> GetAudioClip(const Clips& inList, int inIndex);
	// Whether a volume that changes by such steps has come as far as it should.
	static bool IsTargetVolumeReached(float inTarget, float inActual, float inDelta);

	bool CanPlayBattleLow() const { return !m_BattleLow.empty(); }
	bool CanPlayBattleHigh() const { return !m_BattleHigh.empty(); }
	static bool IsMusicPlaying() { return s_ActuallyPlaying != MusicType::None; }
	// For whoever counts the fighters: few of them want low music, many high.
	void OnBattleUpdate(int inCombatants);
	bool CanPlayBigBattleMusic(int inCombatants) const;

	// One more track; none is a silent one.
	void AddClip(MusicType inType, std::shared_ptr<engine::AudioClip> inClip);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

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
	float m_DuckAmount = 0.0f; // 0 not at all, 1 as far as it goes
	int m_DuckTaskID = 0;
	int m_TaskID = 0;
	int m_StopBattleMusicTaskID = 0;
	int m_CombatantsInBattle = 0;

	static inline MusicType s_AmbientCategoryID = MusicType::Ambient;
	static inline MusicType s_BattleCategoryID = MusicType::None;
	static inline MusicType s_ActuallyPlaying = MusicType::None;
	static inline bool s_IsReady = false;
	static inline engine::Ref<MusicManager> s_Newest; // also while it waits for the older one to go
	static inline engine::Ref<MusicManager> s_This;
};

class MusicManager_Wrapper final : public MusicManager
{
};

// Makes another source of music as loud as the player wants his music.
class MusicVolume final : public engine::Component
{
public:
	void HandleStarted() override;
};
