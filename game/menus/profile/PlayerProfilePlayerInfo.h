#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"

namespace engine
{
class Image;
class Label;
} // namespace engine

// The player's own portrait and name. It follows when he chooses another portrait.
class PlayerProfilePlayerInfo final : public engine::Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void SetUpPlayer();
	void LoadIcon();

	engine::Ref<engine::Image> m_Icon;
	engine::Ref<engine::Label> m_PlayerName;
	engine::Ref<engine::Label> m_Level; // whoever has it there fills it
	SpriteLoader::RequestHolder m_RequestHolder;
};
