/*
 * Plays spoken lines by ID, on the speaker's body or on an object made for the voice. PlaySpeech
 * checks a request and starts AsyncPlaySpeech, which loads the clip over several frames and hands
 * it to Say. Without a usable clip, a timer takes its place if the request has a callback. Sources
 * of background lines are listed apart from the others, and AnySpeechActive and StopAllSpeeches
 * look only at the others. Requests that are still loading have their number in m_AsyncRequests,
 * and clearing that list cancels the foreground ones.
 */
#include "game/characters/voice/SpeechManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/core/Application.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Time.h"
#include "engine/core/Unicode.h"
#include "engine/render/Camera.h"
#include "game/assets/bundles/AssetBundlesManager.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/SpeechSoundSource.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/text/TextBase.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <algorithm>

using TextLocalization::TextBase;

namespace
{

const engine::Registration<SpeechManager> SPEECH_MANAGER_REGISTRATION("SpeechManager");

constexpr const char* LOCAL_PLAYER = "PC";
constexpr double SECONDS_TO_LOAD = 5.0;
constexpr float MAX_CLIP = 30.0f;
// Duration of a line without a clip.
constexpr double LETTERS_PER_SECOND = 10.0;
constexpr double SECONDS_WITHOUT_TEXT = 3.0;
constexpr double MIN_TEXT = 2.0;

engine::SceneObject* LocalPlayer()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	return player != nullptr ? player->HumanTransform() : nullptr;
}

double SecondsToRead(const std::string& inText)
{
	if (inText.empty())
	{
		return SECONDS_WITHOUT_TEXT;
	}
	// Counts characters instead of bytes, so that text with many multi-byte letters doesn't stay
	// longer. Each call of DecodeUtf8 shortens the rest, which ends the loop.
	int letters = 0;
	for (std::string_view rest = inText; !rest.empty(); ++letters)
	{
		engine::DecodeUtf8(rest);
	}
	// 45 letters take 4.5 seconds, while 8 letters would take 0.8 and are raised to 2.
	return std::max(letters / LETTERS_PER_SECOND, MIN_TEXT);
}

bool IsOnRadio(const SpeechRequest& inRequest)
{
	const engine::SceneObject* player = LocalPlayer();
	// The distance needs two bodies, and the player's own lines and chatter don't use the radio
	// version.
	if (inRequest.IsBackground || inRequest.NpcId.empty() || inRequest.NpcId == LOCAL_PLAYER ||
	    !inRequest.TalkingObject || player == nullptr)
	{
		return false;
	}
	const float distance = (inRequest.TalkingObject->Position() - player->Position()).Length();
	return distance > SpeechManager::RadioStartDistance;
}

} // namespace

// --- Paths and clips ---

std::string SpeechManager::GetSpeechPath()
{
	return "Sounds-Speech-" + TextBase::CurrentAudioLanguage() + "-";
}

std::string SpeechManager::AudioPath(const std::string& inSpeechId)
{
	// Slashes in the ID become hyphens as well: with the language "English", "Intro/Hello" gives
	// "Sounds-Speech-English-Intro-Hello".
	std::string path = GetSpeechPath() + inSpeechId;
	std::replace(path.begin(), path.end(), '/', '-');
	return path;
}

std::string SpeechManager::LipSyncPath(const std::string& inSpeechId)
{
	return "Sounds/Speech/" + TextBase::CurrentAudioLanguage() + "/LipSync/" + inSpeechId;
}

std::shared_ptr<engine::AudioClip> SpeechManager::LoadSpeech(const std::string& inSpeechId, const std::string& inSuffix)
{
	const std::string path = GetSpeechPath() + inSpeechId;
	std::shared_ptr<engine::AudioClip> clip;
	// The variant with the suffix is preferred, and the plain clip stands in if there is none.
	if (!inSuffix.empty())
	{
		clip = engine::Resources::Load<engine::AudioClip>(path + inSuffix);
	}
	return clip != nullptr ? clip : engine::Resources::Load<engine::AudioClip>(path);
}

SpeechManager::ClipHolder SpeechManager::AsyncLoadSpeech(const std::string& inSpeechId)
{
	return AssetBundlesManager::Instance().RequestLoadAssetBundle<engine::AudioClip>(AssetBundlePriority::SceneAudio,
	                                                                                 AudioPath(inSpeechId), true);
}

bool SpeechManager::PreloadSpeech(const std::string& inSpeechId)
{
	std::shared_ptr<engine::AudioClip> clip = LoadSpeech(inSpeechId);
	if (clip == nullptr)
	{
		return false;
	}
	// The shared pointer keeps the clip in memory until it is played.
	m_PreloadedClips.push_back(std::move(clip));
	return true;
}

// --- Lifecycle ---

void SpeechManager::HandleEnabled()
{
	s_Instance = *this;
	// The flag is static, so a block from an earlier scene would otherwise carry over to this
	// manager.
	s_SpeechBlocked = false;
	Listen(engine::Application::OnPaused, &SpeechManager::SetIsGamePaused);
}

void SpeechManager::HandleDisabled()
{
	s_Instance = nullptr;
}

// --- Requests ---

void SpeechManager::PlaySpeech(SpeechRequest inRequest)
{
	if (NetworkingUtilities::IsServer())
	{
		return;
	}
	if (inRequest.TextId.empty() && inRequest.SpeechId.value_or("").empty())
	{
		engine::Log::Error("Play speech - can't play speech with both ID set to null!");
		return;
	}
	SpeechManager* const manager = Instance();
	if (manager != nullptr)
	{
		manager->OnSpeechStart(inRequest.TextId, false);
	}
	// Reports the line as blocked at once, so that a caller who waits for its end can go on.
	// Background lines and those without subtitles ignore the block.
	if (s_SpeechBlocked && !inRequest.IsBackground && !inRequest.DisablesSubtitles)
	{
		inRequest.OnFinished(inRequest.TextId, true);
		return;
	}
	std::string text = inRequest.TextId.empty() ? "" : TextBase::Get(inRequest.TextId);
	if (!inRequest.TalkingObject && inRequest.NpcId == LOCAL_PLAYER)
	{
		inRequest.TalkingObject = LocalPlayer();
	}
	if (manager != nullptr)
	{
		// The coroutine takes both by value because it goes on in later frames, when the locals of
		// this call are gone.
		manager->StartTask(manager->AsyncPlaySpeech(std::move(inRequest), std::move(text)));
	}
}

void SpeechManager::PlayPcSpeech(std::string inTextId, std::string inSpeechId, OnSpeechFinishedDelegate inOnFinished,
                                 bool inDisableSubtitles)
{
	PlaySpeech({.NpcId = LOCAL_PLAYER,
	            .TextId = std::move(inTextId),
	            .SpeechId = std::move(inSpeechId),
	            .TalkingObject = LocalPlayer(),
	            .OnFinished = std::move(inOnFinished),
	            .DisablesSubtitles = inDisableSubtitles});
}

engine::Task SpeechManager::AsyncPlaySpeech(SpeechRequest inRequest, std::string inText)
{
	// A number identifies the request, since the same line can be requested again while it is
	// loading.
	const int number = ++m_AsyncRequest;
	m_AsyncRequests.push_back(number);
	// An explicit SpeechId wins even if it is empty: the text then has no clip and goes straight
	// to the timer. Only a missing one is replaced by the TextId.
	const std::string speech = inRequest.SpeechId.value_or(inRequest.TextId);
	std::vector<std::string> candidates;
	if (IsOnRadio(inRequest))
	{
		// Tried first; a line without a radio version falls back to the plain one.
		candidates.push_back("Radio-" + speech);
	}
	candidates.push_back(speech);

	// Shared by all candidates: if the radio version takes 4 seconds, the plain one has 1 left.
	const double deadline = engine::Time::Real() + SECONDS_TO_LOAD;
	ClipHolder clip;
	for (std::size_t i = 0; i < candidates.size() && !speech.empty() && clip == nullptr; ++i)
	{
		clip = AsyncLoadSpeech(candidates[i]);
		while (!clip->IsDone() && engine::Time::Real() < deadline)
		{
			co_await engine::NextFrame();
		}
		// A holder without an asset is dropped, which makes the loop go on to the next candidate.
		clip = clip->Asset() != nullptr ? clip : nullptr;
	}
	if (!speech.empty() && engine::Time::Real() > deadline)
	{
		engine::Log::Error("Timeout while waiting for speech load " + speech);
	}

	// StopAllSpeeches clears the list, so a number that is gone means that the request was
	// cancelled during loading. Otherwise this takes it off the list.
	const bool isStillWanted = std::erase(m_AsyncRequests, number) > 0;
	if (clip != nullptr && !inRequest.IsBackground && !isStillWanted)
	{
		inRequest.OnFinished(inRequest.TextId, true);
		co_return;
	}
	// A negative length stands for a missing clip and for one that Say rejects; both continue with
	// the timer.
	const float length = clip != nullptr ? Say(inRequest, speech, clip) : -1.0f;
	if (length >= 0.0f)
	{
		co_return;
	}
	engine::Log::Information("Speech clip failed " + speech);
	if (inRequest.OnFinished)
	{
		// The entry must exist before the timer looks for its number. The handle is added
		// afterwards, so that StopAllSpeeches can stop the timer.
		m_RunningSpeeches.push_back({.m_Number = number, .m_Id = speech, .m_Callback = inRequest.OnFinished});
		const engine::TaskHandle task = StartTask(EndTextLater(number, SecondsToRead(inText)));
		m_RunningSpeeches.back().m_Task = task;
	}
}

engine::Task SpeechManager::EndTextLater(int inNumber, double inSeconds)
{
	co_await engine::Seconds(inSeconds);
	const auto found =
	    std::find_if(m_RunningSpeeches.begin(), m_RunningSpeeches.end(),
	                 [inNumber](const CachedSpeechCallback& inSpeech) { return inSpeech.m_Number == inNumber; });
	// The entry is gone if StopAllSpeeches has already reported the line, and the callback must
	// not be called twice.
	if (found != m_RunningSpeeches.end())
	{
		// Taken out before the callback runs, because that may start or stop other lines and so
		// invalidate the iterator.
		const CachedSpeechCallback speech = std::move(*found);
		m_RunningSpeeches.erase(found);
		speech.m_Callback(speech.m_Id, false);
		OnSpeechEnd(speech.m_Id, false);
	}
}

float SpeechManager::Say(const SpeechRequest& inRequest, const std::string& inSpeech, const ClipHolder& inClip)
{
	const std::shared_ptr<engine::AudioClip> clip = inClip->Asset();
	// A clip of exactly 30 seconds still plays. The caller treats a longer one like a missing
	// clip.
	if (clip->Length() > MAX_CLIP)
	{
		engine::Log::Error("Speech file over 30 seconds - IGNORING FILE!!!! id " + inSpeech);
		return -1.0f;
	}
	const SpeakingPlace place = GetSoundSource(inRequest, inSpeech);
	// Stored before playing, so that OnFinish finds the clip even if the line ends at once.
	m_Resources.push_back({inSpeech, inClip});
	// The end of a line can come after this manager is gone, so the callback holds a reference
	// that it checks. It also copies OnFinished, as the request doesn't outlive the coroutine.
	place.Source.PlaySpeech(
	    clip, inSpeech,
	    [manager = engine::Ref<SpeechManager>(*this), callback = inRequest.OnFinished](const std::string& inId,
	                                                                                   bool inIsBlocked) {
		    if (manager)
		    {
			    manager->OnFinish(inId, inIsBlocked, callback);
		    }
	    },
	    place.Is2D);
	// A source that didn't start stays out of the lists; otherwise AnySpeechActive could report a
	// line that isn't heard.
	if (place.Source.IsPlaying())
	{
		(inRequest.IsBackground ? m_BackgroundSoundSources : m_SpeechSources).emplace_back(place.Source);
	}
	return clip->Length();
}

SpeechManager::SpeakingPlace SpeechManager::GetSoundSource(const SpeechRequest& inRequest, const std::string& inSpeech)
{
	const bool is2D = !inRequest.TalkingObject;
	engine::SceneObject& object = is2D ? ObjectForVoice(inRequest, inSpeech) : *inRequest.TalkingObject;
	SpeechSoundSource* source = nullptr;
	for (SpeechSoundSource* candidate : object.GetComponents<SpeechSoundSource>())
	{
		// Keeps the first source of the group. Lines of another group get their own source on the
		// same object.
		source = source == nullptr && candidate->AudioGroup() == inRequest.Group ? candidate : source;
	}
	if (source == nullptr)
	{
		source = &object.AddComponent<SpeechSoundSource>();
		source->SetAudioGroup(inRequest.Group);
	}
	// Set for each line, as sources are reused. Only a voice without body and NpcId is temporary:
	// bodies belong to their characters, and NPC voices stay cached for their next line.
	source->SetDestroyAfterPlay(is2D && inRequest.NpcId.empty());
	return {*source, is2D};
}

// Returns the object of a persistent voice, or a new one for this line.
engine::SceneObject& SpeechManager::ObjectForVoice(const SpeechRequest& inRequest, const std::string& inSpeech)
{
	// Objects may have been destroyed since the last line, for example along with their parent.
	// Removing them first makes it valid to dereference the rest.
	std::erase_if(m_CachedSources, [](const CachedSource& inSource) { return !inSource.m_Object; });
	for (const CachedSource& source : m_CachedSources)
	{
		if (!inRequest.NpcId.empty() && source.m_NpcId == inRequest.NpcId)
		{
			return *source.m_Object;
		}
	}
	const bool isTemporary = inRequest.NpcId.empty();
	if (isTemporary)
	{
		StopTemporaryVoices(inRequest.Group);
	}
	engine::SceneObject& object = engine::SceneObject::Create(isTemporary ? "SpeechSoundSource_" + inSpeech
	                                                                      : "SpeechSoundSourceNpc_" + inRequest.NpcId);
	// The voice is attached to the local player or else to the active camera. With neither, the
	// object simply has no parent.
	engine::SceneObject* parent = LocalPlayer();
	if (parent == nullptr && CameraProfileManagerBase::ActiveCamera() != nullptr)
	{
		parent = &CameraProfileManagerBase::ActiveCamera()->Holder();
	}
	if (parent != nullptr)
	{
		Extensions::LinkAndResetTransform(object, parent);
	}
	if (!isTemporary)
	{
		m_CachedSources.push_back({inRequest.NpcId, object});
	}
	return object;
}

// A new line interrupts the last one, as on a character's body. Otherwise players who quickly choose another character
// would hear both.
void SpeechManager::StopTemporaryVoices(AudioMixerController::AudioGroup inGroup)
{
	// Works on a copy because a stopped source can come back through HandleSourceStopped, which
	// erases from the list.
	for (const engine::Ref<SpeechSoundSource>& source : Sources(m_BackgroundSoundSources))
	{
		// Bodies and persistent NPC voices of the same group keep talking.
		if (source && source->IsDestroyedAfterPlay() && source->AudioGroup() == inGroup)
		{
			source->StopSpeech();
		}
	}
}

void SpeechManager::OnFinish(const std::string& inId, bool inIsBlocked, const OnSpeechFinishedDelegate& inCallback)
{
	inCallback(inId, inIsBlocked);
	std::erase_if(m_Resources, [&inId](const HeldClip& inClip) { return inClip.m_SpeechId == inId; });
}

void SpeechManager::HandleSourceStopped(SpeechSoundSource& inSource)
{
	for (Sources* sources : {&m_SpeechSources, &m_BackgroundSoundSources})
	{
		// Looks in both lists, since the source doesn't tell which one Say chose, and clears out
		// references to destroyed sources on the way.
		std::erase_if(*sources, [&inSource](const auto& inOther) { return !inOther || inOther == &inSource; });
	}
	OnSpeechEnd(inSource.SpeechId(), s_SpeechBlocked);
}

// --- State ---

bool SpeechManager::PcSpeaking()
{
	engine::SceneObject* const player = LocalPlayer();
	// Looked up again when the source is gone, such as after a change of body. It can be missing
	// until the player's first line, when GetSoundSource adds it.
	if (!s_PcSource && player != nullptr)
	{
		s_PcSource = player->GetComponent<SpeechSoundSource>();
	}
	return s_PcSource && s_PcSource->IsPlaying();
}

bool SpeechManager::AnySpeechActive()
{
	const SpeechManager* manager = Instance();
	// Lines that run on a timer count too, so text without a clip also holds back chatter.
	return manager != nullptr &&
	       (!manager->m_RunningSpeeches.empty() ||
	        std::any_of(manager->m_SpeechSources.begin(), manager->m_SpeechSources.end(),
	                    [](const engine::Ref<SpeechSoundSource>& inSource) { return bool(inSource); }));
}

void SpeechManager::StopAllSpeeches(bool inBlock)
{
	SpeechManager* const manager = Instance();
	// The callbacks below may ask to stop everything again. The flag turns such a nested call into
	// a no-op.
	if (s_RecursionSpeechHack || manager == nullptr)
	{
		return;
	}
	s_RecursionSpeechHack = true;
	// With inBlock set, foreground lines that a callback requests during the loops are refused.
	s_SpeechBlocked = s_SpeechBlocked || inBlock;
	for (const engine::Ref<SpeechSoundSource>& source : Sources(manager->m_SpeechSources))
	{
		if (source)
		{
			source->StopSpeech();
		}
	}
	// Emptying the list first keeps the loop independent of entries that callbacks add or remove.
	for (CachedSpeechCallback& speech : std::exchange(manager->m_RunningSpeeches, {}))
	{
		// The timer stops before the callback, so it can't report the same line again.
		speech.m_Task.Stop();
		speech.m_Callback(speech.m_Id, true);
		manager->OnSpeechEnd(speech.m_Id, true);
	}
	// Comes after the callbacks, so that requests they have registered are cancelled too.
	// AsyncPlaySpeech notices when its clip has loaded.
	manager->m_AsyncRequests.clear();
	// With inBlock set, the block ends with this call; without it, an earlier block stays in
	// force.
	s_SpeechBlocked = s_SpeechBlocked && !inBlock;
	s_RecursionSpeechHack = false;
}
