#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"

namespace engine
{
class Image;
class Label;
} // namespace engine

// The local player's portrait and name. Updates when the player chooses another portrait.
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
	engine::Ref<engine::Label> m_Level; // not set by this class
	SpriteLoader::RequestHolder m_RequestHolder;
};
