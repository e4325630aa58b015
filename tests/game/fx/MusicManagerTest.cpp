#include "game/fx/audio/MusicManager.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"

#include "tests/support/Frames.h"

#include <gtest/gtest.h>

using namespace engine;
using MusicType = MusicManager::MusicType;

namespace
{

SceneObject& StartMusic()
{
	SceneObject& music = *Template::Load("Audio/Match").Instantiate()->Find("Music");
	for (int i = 0; i < 100 && !MusicManager::IsReady(); ++i)
	{
		RunFrame();
	}
	return music;
}

std::string Playing(const SceneObject& inMusic)
{
	const auto* source = inMusic.GetComponent<AudioSource>();
	return source->IsPlaying() && source->Volume() > 0.0f ? source->Clip()->Name() : "";
}

} // namespace

TEST(MusicManagerTest, CrossfadesToTheRequestedMusic)
{
	const SceneObject& music = StartMusic();
	ASSERT_TRUE(MusicManager::IsReady());
	RunSeconds(2.0);
	EXPECT_EQ(Playing(music), "ambient");

	MusicManager::ForcePlayBattleMusic(true);
	RunSeconds(1.0);
	EXPECT_EQ(Playing(music), "ambient"); // still fading out
	RunSeconds(4.5);
	EXPECT_EQ(Playing(music), "battle_high");
	EXPECT_TRUE(MusicManager::IsPlayingBattleMusic(MusicType::BattleHigh));

	MusicManager::StopAmbientMusicLazy();
	MusicManager::StopBattleMusic();
	RunSeconds(5.5);
	EXPECT_EQ(Playing(music), "");
	EXPECT_FALSE(MusicManager::IsMusicPlaying());
}

TEST(MusicManagerTest, NewManagerReplacesTheOldOne)
{
	const Ref<SceneObject> first = StartMusic();
	const SceneObject& second = StartMusic();
	RunSeconds(2.0);
	EXPECT_FALSE(first);
	// The old manager is destroyed after the new one has found its music, and must not take that away.
	EXPECT_TRUE(MusicManager::IsReady());
	EXPECT_EQ(Playing(second), "ambient");
	MusicManager::DestroyMusicManager();
	RunFrame();
	EXPECT_FALSE(MusicManager::IsReady());
}

TEST(MusicManagerTest, NewManagerPlaysWheneverItReplacesTheOldOne)
{
	// The old manager checks the requests twice a second, in one of these cases in its last frame.
	for (int frames = 0; frames < 16; ++frames)
	{
		StartMusic();
		RunSeconds(2.0);
		for (int i = 0; i < frames; ++i)
		{
			RunFrame();
		}
		const SceneObject& music = StartMusic();
		RunSeconds(2.0);
		EXPECT_EQ(Playing(music), "ambient") << frames;
	}
}

TEST(MusicManagerTest, MusicFollowsTheNumberOfFighters)
{
	auto& manager = *StartMusic().GetComponent<MusicManager>();
	manager.OnBattleUpdate(2);
	EXPECT_EQ(MusicManager::SelectMusicToPlay(), MusicType::BattleLow);
	manager.OnBattleUpdate(6);
	EXPECT_EQ(MusicManager::SelectMusicToPlay(), MusicType::BattleHigh);
	RunSeconds(5.0);
	manager.OnBattleUpdate(0);
	RunSeconds(5.0);
	manager.OnBattleUpdate(1); // the fight resumes
	RunSeconds(6.0);
	EXPECT_EQ(MusicManager::SelectMusicToPlay(), MusicType::BattleHigh);
	manager.OnBattleUpdate(0);
	RunSeconds(10.5);
	EXPECT_EQ(MusicManager::SelectMusicToPlay(), MusicType::Ambient);
}

TEST(MusicManagerTest, LastMinuteMusicPlaysOnlyInTheLastMinuteOfARound)
{
	using State = GameModeBase::GameModeState;
	Scenes::Load("HarborBank");
	RunSeconds(0.5);
	SceneObject::Create("Player").AddComponent<PlayerGameData>().SetMultiplayerSide(MultiplayerDefs::Side::SideRed);
	GameModeBase& mode = *GameManager::CurrentGameMode();
	const auto isHeardIn = [&](State inState, int inSecondsLeft) {
		mode.SetGameState(inState);
		mode.SetSecondsLeft(inSecondsLeft);
		RunSeconds(8.0);
		return MusicManager::IsMusicPlaying();
	};
	EXPECT_FALSE(isHeardIn(State::RoundOne, 100));
	EXPECT_FALSE(isHeardIn(State::Stats, 10)) << "all safes are open, and the clock shows the break";
	EXPECT_FALSE(isHeardIn(State::WaitingForRoundTwo, 10));
	EXPECT_FALSE(isHeardIn(State::RoundTwo, 100));
	EXPECT_TRUE(isHeardIn(State::RoundTwo, 50));
}
