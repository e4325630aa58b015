#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "game/characters/appearance/LipSyncData.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/voice/PlayerChatter.h"
#include "game/characters/voice/SpeechManager.h"
#include "game/characters/voice/SpeechSoundSource.h"
#include "game/defs/weapons/WeaponID.h"
#include "tests/game/player/FirstPersonScene.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;
using PlayerDefs::PlayerCharacter;
using testing::ElementsAre;
using AudioGroup = AudioMixerController::AudioGroup;

namespace
{

constexpr const char* LINE = "Marlow/StartGame_1";

class SpeechTest : public testing::Test
{
protected:
	SpeechTest()
	{
		SceneObject::Create("Speech").AddComponent<SpeechManager>();
		RunFrame();
	}

	SpeechRequest Request(std::string inSpeechId, AudioGroup inGroup = AudioGroup::Speech)
	{
		return {.Group = inGroup,
		        .SpeechId = std::move(inSpeechId),
		        .TalkingObject = Talker,
		        .OnFinished = [finished = m_Finished](const std::string& inId, bool inIsBlocked) {
			        finished->push_back(inId + (inIsBlocked ? " blocked" : ""));
		        }};
	}
	int CountSpeaking() const
	{
		int count = 0;
		for (const SpeechSoundSource* source : Talker.GetComponents<SpeechSoundSource>())
		{
			count += source->IsPlaying() ? 1 : 0;
		}
		return count;
	}

	SceneObject& Talker = SceneObject::Create("Talker");
	// Shared, because lines that are cut off by the end of the scene report after the end of the test.
	const std::shared_ptr<std::vector<std::string>> m_Finished = std::make_shared<std::vector<std::string>>();
	std::vector<std::string>& Finished = *m_Finished;
};

} // namespace

TEST_F(SpeechTest, LineEndsOnce)
{
	SpeechManager::PlaySpeech(Request(LINE));
	RunSeconds(0.3);
	EXPECT_EQ(CountSpeaking(), 1);
	EXPECT_TRUE(SpeechManager::AnySpeechActive());
	RunSeconds(4.0);
	EXPECT_THAT(Finished, ElementsAre(LINE));
	EXPECT_FALSE(SpeechManager::AnySpeechActive());
}

TEST_F(SpeechTest, NewLineInterruptsOnlyItsOwnGroup)
{
	SpeechManager::PlaySpeech(Request(LINE));
	RunSeconds(0.3);
	SpeechManager::PlaySpeech(Request("Marlow/Death_1", AudioGroup::SpeechFPV));
	RunSeconds(0.3);
	EXPECT_EQ(CountSpeaking(), 2);
	EXPECT_TRUE(Finished.empty());
	SpeechManager::PlaySpeech(Request("Rigby/StartGame_1"));
	RunSeconds(0.3);
	EXPECT_THAT(Finished, ElementsAre(LINE));
}

TEST_F(SpeechTest, MissingLineStillTakesItsTime)
{
	SpeechManager::PlaySpeech(Request("Nobody/Nothing"));
	RunSeconds(2.5);
	EXPECT_TRUE(Finished.empty());
	RunSeconds(1.0);
	EXPECT_THAT(Finished, ElementsAre("Nobody/Nothing"));
}

TEST_F(SpeechTest, AllButBackgroundSpeechCanBeStopped)
{
	SpeechManager::PlaySpeech(Request(LINE));
	SpeechManager::PlaySpeech(Request("Nobody/Nothing"));
	SpeechRequest background = Request("Marlow/Death_1", AudioGroup::SpeechFPV);
	background.IsBackground = true;
	SpeechManager::PlaySpeech(background);
	RunSeconds(0.3);
	SpeechManager::StopAllSpeeches(true);
	EXPECT_THAT(Finished, ElementsAre(std::string(LINE) + " blocked", "Nobody/Nothing blocked"));
	EXPECT_EQ(CountSpeaking(), 1);
	EXPECT_FALSE(SpeechManager::SpeechBlocked());
}

TEST_F(SpeechTest, LipsMoveWithSpeechAndEyesBlink)
{
	const LogLines log;
	SceneObject& body = *Template::Load("Characters/3PV_Character_NoraVance").Instantiate();
	body.SetActive(true);
	const SceneObject& head = *body.Find("Hips/Spine/Chest/Neck/Head");
	const auto count = [&](const char* inBone, float inDegrees, double inSeconds) {
		int turns = 0;
		bool wasOpen = false;
		for (double time = 0.0; time < inSeconds; time += Time::SERVER_FRAME)
		{
			RunFrame();
			const bool isOpen = head.Find(inBone)->LocalEuler().X > inDegrees;
			turns += isOpen && !wasOpen ? 1 : 0;
			wasOpen = isOpen;
		}
		return turns;
	};
	EXPECT_EQ(count("Jaw", 3.0f, 1.0), 0);
	SpeechRequest request = Request("NoraVance/StartGame_1");
	request.TalkingObject = body;
	SpeechManager::PlaySpeech(request);
	EXPECT_GE(count("Jaw", 3.0f, 3.0), 3);
	EXPECT_EQ(count("Jaw", 3.0f, 1.0), 0);
	EXPECT_GE(count("LeftLidUpper", 30.0f, 15.0), 2);
	EXPECT_THAT(log.Complaints(), testing::IsEmpty());
}

// Every event needs a voice line of every character, with lip sync data.
TEST(PlayerChatterTest, EveryCharacterHasLinesForEveryEvent)
{
	const LogLines log;
	const ChatterType silent[] = {ChatterType::None,        ChatterType::PlayerSpawned,    ChatterType::Revenge,
	                              ChatterType::EnemyKilled, ChatterType::UpgradeCharacter, ChatterType::LegendaryCard};
	ForEachEnumerator<ChatterType>([&](ChatterType inType, std::string_view inTypeName) {
		ForEachEnumerator<PlayerCharacter>([&](PlayerCharacter inCharacter, std::string_view inName) {
			if (inCharacter == PlayerCharacter::Unknown ||
			    std::find(std::begin(silent), std::end(silent), inType) != std::end(silent))
			{
				return;
			}
			for (int i = 0; i < 4; ++i)
			{
				const auto line = PlayerChatter::ChooseRandomSpeech(inType, inCharacter, "");
				ASSERT_TRUE(line) << inTypeName << " " << inName;
				const auto clip = Resources::Load<AudioClip>("Sounds/Speech/English/" + line->SpeechId);
				const auto lips = LipSyncData::FromResource(SpeechManager::LipSyncPath(line->SpeechId));
				ASSERT_TRUE(clip != nullptr && lips != nullptr) << line->SpeechId;
				EXPECT_NEAR(clip->Length(), lips->Length(), 0.15f) << line->SpeechId;
			}
		});
	});
	EXPECT_TRUE(log.Complaints().empty()) << log.Complaints().front();
}

TEST_F(SpeechTest, RoundResultsAreNotSpokenOnCharacters)
{
	PlayerChatter::Play(ChatterType::WinRound, PlayerCharacter::LuciaMarr, &Talker, AudioGroup::SpeechFPV);
	RunSeconds(0.3);
	EXPECT_EQ(CountSpeaking(), 0);
	PlayerChatter::Play(ChatterType::NoAmmo, PlayerCharacter::LuciaMarr, &Talker, AudioGroup::SpeechFPV);
	RunSeconds(0.3);
	EXPECT_EQ(CountSpeaking(), 1);
}

TEST_F(SpeechTest, ChoosingAnotherCharacterInterruptsTheFirst)
{
	for (const PlayerCharacter character : {PlayerCharacter::Marlow, PlayerCharacter::Rigby})
	{
		PlayerChatter::Play(ChatterType::CharacterSelection, character, nullptr, AudioGroup::SpeechFPV);
		RunSeconds(0.3);
	}
	const std::vector<SpeechSoundSource*> voices = FindComponents<SpeechSoundSource>();
	ASSERT_EQ(voices.size(), 1u);
	EXPECT_THAT(voices.front()->SpeechId(), testing::StartsWith("Rigby/"));
}

TEST(PlayerVoiceTest, PainIsVoicedOnlyNowAndThen)
{
	FirstPersonScene scene;
	SceneObject::Create("Speech").AddComponent<SpeechManager>();
	scene.Spawn(WeaponDefs::WeaponID::Glock);
	auto& status = *scene.Player->GetComponent<PlayerStatus>();
	const auto screams = [&] {
		const auto* voice = status.ScreamObject()->GetComponent<SpeechSoundSource>();
		return voice != nullptr && voice->IsPlaying();
	};
	status.SetHPDoDamage(status.MaximumHP() * 0.8f);
	RunSeconds(0.2);
	EXPECT_TRUE(screams());
	RunSeconds(0.6);
	status.SetHPDoDamage(status.MaximumHP() * 0.6f);
	RunSeconds(0.2);
	EXPECT_FALSE(screams());
}

TEST(PlayerVoiceTest, WomenHaveAWomansVoiceInPain)
{
	FirstPersonScene scene;
	SceneObject::Create("Speech").AddComponent<SpeechManager>();
	for (const PlayerCharacter character : {PlayerCharacter::Marlow, PlayerCharacter::NoraVance})
	{
		scene.Spawn(WeaponDefs::WeaponID::Glock);
		scene.Player->GetComponent<PlayerData>()->SetCurrentCharacter(character);
		auto& status = *scene.Player->GetComponent<PlayerStatus>();
		status.SetHPDoDamage(status.MaximumHP() * 0.8f);
		RunSeconds(0.2);
		const auto* voice = status.ScreamObject()->GetComponent<SpeechSoundSource>();
		ASSERT_TRUE(voice != nullptr && voice->IsPlaying());
		EXPECT_EQ(voice->SpeechId().ends_with("_Woman"), character == PlayerCharacter::NoraVance);
	}
}
