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

// The line's id, and whether it was kept from being heard.
using OnSpeechFinishedDelegate = engine::Callback<void(const std::string&, bool)>;

// What somebody is to say.
struct SpeechRequest
{
	std::string NpcId = {}; // a voice that stays, such as one on the radio; "PC" is the local player
	std::string TextId = {};
	AudioMixerController::AudioGroup Group = AudioMixerController::AudioGroup::Speech;
	// None: the text's id names the clip as well. Empty: there is only the text.
	std::optional<std::string> SpeechId = {};
	engine::Ref<engine::SceneObject> TalkingObject = {}; // none: in the player's ear
	OnSpeechFinishedDelegate OnFinished = {};
	bool DisablesSubtitles = false;
	bool IsBackground = false; // neither stopped nor blocked with the others
};

// Loads what people say, and lets them say it: at their place, with moving lips. A line that can't be had still ends,
// after the time that one needs to read it. Silent on a server, where it may stand all the same.
class SpeechManager final : public engine::Component
{
public:
	static constexpr float RadioStartDistance = 8.0f;

	engine::Event<const std::string&, bool> OnSpeechStart;
	engine::Event<const std::string&, bool> OnSpeechEnd;

	// A scene may be without one.
	static SpeechManager* Instance() { return s_Instance.Get(); }

	static void PlaySpeech(SpeechRequest inRequest);
	static void PlayPcSpeech(std::string inTextId, std::string inSpeechId, OnSpeechFinishedDelegate inOnFinished,
	                         bool inDisableSubtitles);
	static bool PcSpeaking();
	// Somebody talks in the foreground, or his text is still being read.
	static bool AnySpeechActive();
	static bool SpeechBlocked() { return s_SpeechBlocked; }
	static void SetSpeechBlocked(bool inIsBlocked) { s_SpeechBlocked = inIsBlocked; }
	// The background goes on. Blocked ones are told so.
	static void StopAllSpeeches(bool inBlock);

	// For lines that some players get in another version; there are none now.
	static std::string SpeechIdSuffix() { return {}; }
	// Where lines stand in the language of the sound.
	static std::string GetSpeechPath();
	static std::string AudioPath(const std::string& inSpeechId);
	static std::string LipSyncPath(const std::string& inSpeechId);
	// At once; the one with the suffix goes first. None when there is none.
	static std::shared_ptr<engine::AudioClip> LoadSpeech(const std::string& inSpeechId,
	                                                     const std::string& inSuffix = {});
	static std::shared_ptr<ResourceHolder<engine::AudioClip>> AsyncLoadSpeech(const std::string& inSpeechId);
	// Keeps the clip; false when there is none.
	bool PreloadSpeech(const std::string& inSpeechId);

	bool IsGamePaused() const { return m_IsGamePaused; }
	void SetIsGamePaused(bool inIsPaused) { m_IsGamePaused = inIsPaused; }

	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	friend class SpeechSoundSource;

	using Sources = std::vector<engine::Ref<SpeechSoundSource>>;
	using ClipHolder = std::shared_ptr<ResourceHolder<engine::AudioClip>>;

	// A line without a clip.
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
	// Seconds of the line; below 0 when it can't be said.
	float Say(const SpeechRequest& inRequest, const std::string& inSpeech, const ClipHolder& inClip);
	SpeakingPlace GetSoundSource(const SpeechRequest& inRequest, const std::string& inSpeech);
	engine::SceneObject& ObjectForVoice(const SpeechRequest& inRequest, const std::string& inSpeech);
	void OnFinish(const std::string& inId, bool inIsBlocked, const OnSpeechFinishedDelegate& inCallback);
	void HandleSourceStopped(SpeechSoundSource& inSource);

	int m_AsyncRequest = 0;
	std::vector<int> m_AsyncRequests; // that wait for their clips
	Sources m_SpeechSources;
	Sources m_BackgroundSoundSources;
	std::vector<CachedSource> m_CachedSources;
	std::vector<HeldClip> m_Resources; // of the lines being said
	std::vector<std::shared_ptr<engine::AudioClip>> m_PreloadedClips;
	std::vector<CachedSpeechCallback> m_RunningSpeeches;
	bool m_IsGamePaused = false;

	static inline bool s_SpeechBlocked = false;
	static inline bool s_RecursionSpeechHack = false; // all speech is being stopped
	static inline engine::Ref<SpeechSoundSource> s_PcSource;
	static inline engine::Ref<SpeechManager> s_Instance;
};
