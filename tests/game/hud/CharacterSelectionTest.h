#pragma once

#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Template.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/server/builds/ClientInventory.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

const std::vector<PlayerDefs::PlayerCharacter> POLICE{
    PlayerDefs::PlayerCharacter::NoraVance, PlayerDefs::PlayerCharacter::OwenTrask,
    PlayerDefs::PlayerCharacter::LuciaMarr, PlayerDefs::PlayerCharacter::VictorHale};

// The character selection screens over a level, with a match that raises the events of the server's messages.
class CharacterSelectionTest : public ::testing::Test
{
protected:
	CharacterSelectionTest()
	{
		// The game mode never starts: only its events are used.
		engine::Storage::Write("templates/Match.xml",
		                       R"(<Object name="Match"><GameManager m_GameModeBase="Mode"/>
			<Object name="Mode"><GameModeBase enabled="false"/></Object></Object>)");
		const std::string folder = engine::Resources::AddFolder(engine::Storage::Folder());
		engine::Template::Load(folder + "Match").Instantiate();
		m_Log.Clear();
	}
	~CharacterSelectionTest() override { engine::Scenes::Clear(); }

	static GameModeBase& Mode() { return *GameManager::CurrentGameMode(); }
	void Open(const char* inScene, MultiplayerDefs::Side inSide = MultiplayerDefs::Side::SideBlue)
	{
		engine::Scenes::Load(inScene, engine::SceneLoad::Additive);
		RunSeconds(0.1);
		Mode().OnCHSShowSelectionReceived(inSide, POLICE);
		RunSeconds(0.5);
	}
	static void SendChoice(const std::string& inPlayer, PlayerDefs::PlayerCharacter inCharacter, bool inIsReady = false,
	                       int inIndex = 1, double inSecondsAfter = 0.1)
	{
		std::vector<ClassBuild> builds;
		ClientInventory::SetFakeBuilds(builds);
		ClassBuild build = builds.back();
		build.PlayerCharacter = inCharacter;
		Mode().OnCHSChosenBuildReceived({inIndex, inPlayer, inPlayer, 3, inIsReady, build});
		RunSeconds(inSecondsAfter);
	}
	void SendLeave(const std::string& inPlayer)
	{
		SendChoice(inPlayer, PlayerDefs::PlayerCharacter::Unknown, false, 255);
	}

	static std::string TextOf(const std::string& inPath)
	{
		const engine::SceneObject* object = engine::FindObject(inPath);
		return object != nullptr ? object->GetComponent<engine::Label>()->Text() : "nothing at " + inPath;
	}
	static void Press(const std::string& inPath)
	{
		engine::FindObject(inPath)->GetComponent<engine::Button>()->Click();
		RunSeconds(0.3);
	}
	// IDs of the players on the cards.
	template <class T>
	static std::vector<std::string> Shown()
	{
		std::vector<std::string> players;
		for (const T* card : engine::FindComponents<T>(true))
		{
			players.push_back(card->PlayFabID());
		}
		return players;
	}

	LogLines m_Log;
};
