#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/match/MultiplayerDefs.h"

#include "engine/maths/Shapes.h"

class BO_LobbyObject;

namespace engine
{
class Image;
class Label;
class UiElement;
} // namespace engine

// Card of a player on the lobby screen.
class LobbyGUIItem final : public engine::Component
{
public:
	// For cards without an icon.
	static constexpr engine::Color RED_COLOR{1.0f, 0.2f, 0.2f, 0.3f};
	static constexpr engine::Color BLUE_COLOR{0.0f, 0.5f, 1.0f, 0.3f};

	// The first player often gets their card while the lobby is still hidden and no icon can be loaded.
	void HandleEnabled() override { LoadIcon(); }
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	void Initialize(const BO_LobbyObject& inPlayer);
	// Clears the texts and hides the card immediately.
	void ClearData();

	// Loads an icon without the loader's queue, unless the card gets another one meanwhile.
	engine::Task LoadSprite(int inIndex, int inTaskID);

	static void Describe(engine::TypeDescription& outType);

private:
	void SetImage(int inIndex, MultiplayerDefs::Side inSide);
	void UpdateSprite(int inIndex);
	void LoadIcon();
	void SetLeague(int inRankId, int inEliteRankPosition);
	void HideCard();

	engine::Ref<engine::Label> m_PlayerName;
	engine::Ref<engine::Label> m_PlayerLeague;
	engine::Ref<engine::Image> m_PlayerIcon;
	engine::Ref<engine::SceneObject> m_Rotator; // spinner while searching for a player
	engine::Ref<engine::UiElement> m_UiElement;

	int m_SpriteIndex = -1;
	int m_SpriteTaskID = 0;
	engine::TaskHandle m_SpriteTask;
	SpriteLoader::RequestHolder m_RequestHolder;
};
