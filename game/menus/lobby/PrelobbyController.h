#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "game/assets/loading/SpriteLoader.h"

#include <memory>
#include <string>
#include <vector>

struct PrelobbyUser;

namespace engine
{
class Button;
class Image;
class Label;
class NamedButton;
class Sprite;
} // namespace engine

// A slot of the party: a member, or empty.
class UiPrelobbyPlayerBox final : public engine::Component
{
public:
	// inIsOwner: the local player is the leader and can remove others. inIsKing: this member is the leader.
	void SetBox(bool inIsOwner, bool inIsKing, int inIconIndex, const std::string& inNamePlayer, int inRankId,
	            int inElitePos);
	void SetNull();
	// Hides the button to remove the member, because the search has begun.
	void StartSeaching();
	void RemoveButtonPressed();

	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Image> Icon;
	engine::Ref<engine::Label> Name;
	engine::Ref<engine::SceneObject> King;
	engine::Ref<engine::SceneObject> Other;
	engine::Ref<engine::SceneObject> Nobody;
	engine::Ref<engine::SceneObject> Close;
	engine::Ref<engine::Label> Rank;

	std::string _namePlayer;
	SpriteLoader::RequestHolder m_RequestHolder;
};

// Screen of the party: its members, its ID, and the leader's button to start the match.
class PrelobbyController final : public engine::Component
{
public:
	static constexpr int NumPlayerBoxes = 4;

	bool LobbyIdIsAssigned = false;
	engine::Event<> OnClosePressed;

	// Shows a new party without other members.
	void SetData(bool inIsOwner, const std::string& inPrelobbyName, bool inIsCasual);
	// An empty ID means that the party has none yet.
	void SetLobbyId(const std::string& inPrelobbyName);
	// inPlayersList begins with the leader.
	void FillPlayers(bool inIsOwner, const std::vector<PrelobbyUser>& inPlayersList);
	void CopyIdToClipboard();
	// Shows that the party's ID has been requested.
	void StartPwf();
	void SearchingStarted();

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void CreateBoxes();
	void SetGenericData(bool inIsCasual);

	engine::Ref<engine::SceneObject> PlayerGrid;
	engine::Template PlayerBoxTemplate;
	engine::Ref<engine::SceneObject> WinStreak;
	engine::Ref<engine::Label> LobbyId;
	engine::Ref<engine::Label> LobbyIdMessage;
	engine::Ref<engine::Label> LobbyButtonText;
	engine::Ref<engine::Image> LobbyButtonBackground;
	engine::Ref<engine::Image> LobbyIdImage;
	std::vector<std::shared_ptr<engine::Sprite>> LobbyButtonSprites; // 0: without an ID, 1: with one
	engine::Ref<engine::Button> BattleButton;
	engine::Ref<engine::SceneObject> LobbyIdLoading;
	engine::Ref<engine::SceneObject> SearchingObject;
	engine::Ref<engine::SceneObject> CloseIcon;
	engine::Ref<engine::Label> WaitingForHost;
	engine::Ref<engine::SceneObject> AssignLobby;
	engine::Ref<engine::NamedButton> UiButton; // requests or copies the ID

	std::vector<engine::Ref<UiPrelobbyPlayerBox>> _playerBoxes;
	bool _isOwner = false;
	std::string _prelobbyName;
};
