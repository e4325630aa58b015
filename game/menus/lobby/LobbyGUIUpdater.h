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

// What a client sees from the search for a match until its level starts: the waiting times, the level, and both teams
// with a card for each player. It keeps nothing of the lobby itself; each update shows all of it anew.
class LobbyGUIUpdater final : public engine::Component
{
public:
	using Players = schema::ObjectArray<BO_LobbyObject, 8>;

	void HandleCreated() override;
	void HandleDestroyed() override;

	void ClearData();
	// Where the search for a match stands.
	static void ShowWaitForConnectionGUI();
	static void ShowLobbyGUI();
	// Lets go of everything that was pressed, which a change of scenes may have left so.
	void ActivateEventSystem();

	void UpdateElapsedTime(float inSeconds);
	void UpdateRemainingTime(float inSeconds);
	void UpdateLevelToLoad(const std::string& inLevel);
	// The background, by the map's name; none until it is known.
	void UpdateMapPicture(const std::string& inMap);
	// Of the bots only so many are shown.
	void UpdateData(const Players& inPlayers, const std::string& inLocalPlayFabId, int inVisibleBots);

	// For the screen's back button, and the key: the player does not want to wait any longer.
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
	// Those with even numbers are the local player's side.
	std::vector<engine::Ref<LobbyGUIItem>> m_LobbyItems;
	// The local player's banner, and the other one.
	engine::Ref<engine::Image> m_ImageTeamHeisters;
	engine::Ref<engine::Image> m_ImageTeamEnforcers;
	engine::Ref<engine::Image> m_BGImageTeamHeisters;
	engine::Ref<engine::Image> m_BGImageTeamEnforcers;
	engine::Ref<engine::Image> m_BGImageCommon;
	engine::Ref<engine::Image> m_MapPicture; // before them
	engine::Ref<engine::SceneObject> m_FlaresTeamHeisters;
	engine::Ref<engine::SceneObject> m_FlaresTeamEnforcers;
	engine::Ref<engine::EventSystem> m_EventSystem;

	std::string m_Map;
	SpriteLoader::RequestHolder m_MapRequest;
	// As the scene has them, for a local player of the heisters.
	engine::Color m_OwnBannerColor;
	engine::Color m_OtherBannerColor;
};
