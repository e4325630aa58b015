#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/fx/audio/AudioMixerController.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class SpeechSoundSource;
template <class T>
class ResourceHolder;

namespace engine
{
class AudioClip;
} // namespace engine

// Receives the line's ID, and whether the line was blocked.
using OnSpeechFinishedDelegate = engine::Callback<void(const std::string&, bool)>;

// Voice line to be played.
struct SpeechRequest
{
	std::string NpcId = {}; // persistent voice; "PC" is the local player
	std::string TextId = {};
	AudioMixerController::AudioGroup Group = AudioMixerController::AudioGroup::Speech;
	// The clip's ID. Unset: same as TextId. Empty: text only.
	std::optional<std::string> SpeechId = {};
	engine::Ref<engine::SceneObject> TalkingObject = {}; // nullptr: not positional
	OnSpeechFinishedDelegate OnFinished = {};
	bool DisablesSubtitles = false; // there are none; plays while speech is blocked
	bool IsBackground = false;      // neither stopped nor blocked with the others
};

// Loads and plays voice lines, with positional audio and lip sync. If a clip can't be loaded, the line ends after the
// time needed to read it. Does nothing on a server.
class SpeechManager final : public engine::Component
{
public:
	static constexpr float RadioStartDistance = 8.0f;

	engine::Event<const std::string&, bool> OnSpeechStart;
	engine::Event<const std::string&, bool> OnSpeechEnd;

	// nullptr in scenes without one.
	static SpeechManager* Instance() { return s_Instance.Get(); }

	static void PlaySpeech(SpeechRequest inRequest);
	// Whether a foreground line is playing, or a line without a clip is still being read.
	static bool AnySpeechActive();
	static bool SpeechBlocked() { return s_SpeechBlocked; }

	// Suffix for variants of a line. There are none.
	static std::string SpeechIdSuffix() { return {}; }
	// Beginning of the clips' names, in the current audio language.
	static std::string GetSpeechPath();
	static std::string AudioPath(const std::string& inSpeechId);
	static std::string LipSyncPath(const std::string& inSpeechId);
	// Loads synchronously and prefers the variant with the suffix. Returns nullptr if there is no clip.
	static std::shared_ptr<engine::AudioClip> LoadSpeech(const std::string& inSpeechId,
	                                                     const std::string& inSuffix = {});
	static std::shared_ptr<ResourceHolder<engine::AudioClip>> AsyncLoadSpeech(const std::string& inSpeechId);
	// Loads the clip and keeps it in memory. Returns false if there is none.
	bool PreloadSpeech(const std::string& inSpeechId);

	bool IsGamePaused() const { return m_IsGamePaused; }
	void SetIsGamePaused(bool inIsPaused) { m_IsGamePaused = inIsPaused; }

	void HandleEnabled() override;
	void HandleDisabled() override;

	// --- Not called yet ---
	static void PlayPcSpeech(std::string inTextId, std::string inSpeechId, OnSpeechFinishedDelegate inOnFinished,
	                         bool inDisableSubtitles);
	static bool PcSpeaking();
	static void SetSpeechBlocked(bool inIsBlocked) { s_SpeechBlocked = inIsBlocked; }
	// Background lines continue. inBlock reports the stopped lines as blocked.
	static void StopAllSpeeches(bool inBlock);

private:
	friend class SpeechSoundSource;

	using Sources = std::vector<engine::Ref<SpeechSoundSource>>;
	using ClipHolder = std::shared_ptr<ResourceHolder<engine::AudioClip>>;

	// Line without a clip, while it is being read.
	struct CachedSpeechCallback
	{
		int m_Number = 0;
		engine::TaskHandle m_Task = {};
		std::string m_Id = {};
		OnSpeechFinishedDelegate m_Callback = {};
	};
	struct CachedSource
	{
		std::string m_NpcId;
		engine::Ref<engine::SceneObject> m_Object;
	};
	struct HeldClip
	{
		std::string m_SpeechId;
		ClipHolder m_Holder;
	};
	struct SpeakingPlace
	{
		SpeechSoundSource& Source;
		bool Is2D;
	};

	engine::Task AsyncPlaySpeech(SpeechRequest inRequest, std::string inText);
	engine::Task EndTextLater(int inNumber, double inSeconds);
	// Returns the line's length in seconds, or a negative number if it can't be played.
	float Say(const SpeechRequest& inRequest, const std::string& inSpeech, const ClipHolder& inClip);
	SpeakingPlace GetSoundSource(const SpeechRequest& inRequest, const std::string& inSpeech);
	engine::SceneObject& ObjectForVoice(const SpeechRequest& inRequest, const std::string& inSpeech);
	void StopTemporaryVoices(AudioMixerController::AudioGroup inGroup);
	void OnFinish(const std::string& inId, bool inIsBlocked, const OnSpeechFinishedDelegate& inCallback);
	void HandleSourceStopped(SpeechSoundSource& inSource);

	int m_AsyncRequest = 0;
	std::vector<int> m_AsyncRequests; // waiting for their clips
	Sources m_SpeechSources;
	Sources m_BackgroundSoundSources;
	std::vector<CachedSource> m_CachedSources;
	std::vector<HeldClip> m_Resources; // of lines that are playing
	std::vector<std::shared_ptr<engine::AudioClip>> m_PreloadedClips;
	std::vector<CachedSpeechCallback> m_RunningSpeeches;
	bool m_IsGamePaused = false;

	static inline bool s_SpeechBlocked = false;
	static inline bool s_RecursionSpeechHack = false; // `StopAllSpeeches` is running
	static inline engine::Ref<SpeechSoundSource> s_PcSource;
	static inline engine::Ref<SpeechManager> s_Instance;
};
