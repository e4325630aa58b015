#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/match/MultiplayerDefs.h"

#include <string>
#include <vector>

class BO_LobbyObject;
class LobbyGUIItem;

namespace engine
{
class EventSystem;
class Image;
class Label;
} // namespace engine

namespace schema
{
template <class Element, int Length>
class ObjectArray;
}

// Lobby screen, from the search for a match until the level starts: waiting times, level, and both teams with a card
// for each player. Each update shows the whole lobby.
class LobbyGUIUpdater final : public engine::Component
{
public:
	using Players = schema::ObjectArray<BO_LobbyObject, 8>;

	void HandleCreated() override;

	void ClearData();
	// Show the state of the search for a match.
	static void ShowWaitForConnectionGUI();
	static void ShowLobbyGUI();
	// Releases all pressed buttons, which a scene change may have left pressed.
	void ActivateEventSystem();

	void UpdateElapsedTime(float inSeconds);
	void UpdateRemainingTime(float inSeconds);
	void UpdateLevelToLoad(const std::string& inLevel);
	// Shows the map's image in the background. An empty name hides it.
	void UpdateMapPicture(const std::string& inMap);
	// Shows at most inVisibleBots of the bots.
	void UpdateData(const Players& inPlayers, const std::string& inLocalPlayFabId, int inVisibleBots);

	// The player leaves the lobby, with the screen's back button or the back key.
	void OnBackButton();
	engine::Event<> OnLeave;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleBack();
	engine::Task ShowMapPicture(std::string inMap);
	void SetFlares(MultiplayerDefs::Side inLocalSide);
	void UpdateBanners(MultiplayerDefs::Side inLocalSide);

	engine::Ref<engine::Label> m_ElapsedTimeText;
	engine::Ref<engine::Label> m_RemainingTimeText;
	engine::Ref<engine::Label> m_LevelToLoad;
	// Even indices are the local player's side.
	std::vector<engine::Ref<LobbyGUIItem>> m_LobbyItems;
	// Whatever the sides, m_ImageTeamHeisters is the banner of the local player's team, and m_ImageTeamEnforcers that
	// of the other one.
	engine::Ref<engine::Image> m_ImageTeamHeisters;
	engine::Ref<engine::Image> m_ImageTeamEnforcers;
	engine::Ref<engine::Image> m_BGImageTeamHeisters;
	engine::Ref<engine::Image> m_BGImageTeamEnforcers;
	engine::Ref<engine::Image> m_BGImageCommon;
	engine::Ref<engine::Image> m_MapPicture; // in front of the backgrounds
	engine::Ref<engine::SceneObject> m_FlaresTeamHeisters;
	engine::Ref<engine::SceneObject> m_FlaresTeamEnforcers;
	engine::Ref<engine::EventSystem> m_EventSystem;

	std::string m_Map;
	SpriteLoader::RequestHolder m_MapRequest;
	// Banner colours from the scene, for a local player on the heisters' side.
	engine::Color m_OwnBannerColor;
	engine::Color m_OtherBannerColor;
};
