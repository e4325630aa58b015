/*
 * Declares a podium entry that refers to two labels and an image and holds the request for its
 * icon.
 */
#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"

namespace engine
{
class Label;
}

// Shows a player's name and achievement on the podium.
class MostValuablePlayerItem final : public engine::Component
{
public:
	void SetPlayer(const std::string& inName, const std::string& inAchievement, int inIcon);

	static void Describe(engine::TypeDescription& outType);
	// Lets go of the icon's request together with the item, whose image is no longer there to show
	// it.
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

private:
	engine::Ref<engine::Label> m_PlayerName;
	engine::Ref<engine::Label> m_Achievement;
	engine::Ref<engine::RawImage> m_Icon;
	SpriteLoader::RequestHolder m_RequestHolder;
};
