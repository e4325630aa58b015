#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"

#include <memory>

namespace engine
{
class Image;
class Label;
} // namespace engine

class WeaponItem;

// Icon and count of the player's throwables. On touch screens, ExplosivesButton shows them instead.
class ThrowablesHUD final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleUpdate() override;
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

private:
	void Show(int inCount);

	engine::Ref<engine::SceneObject> m_Shown; // everything; hidden if there is nothing to throw
	engine::Ref<engine::Image> m_Sign;
	engine::Ref<engine::Label> m_CountText;

	std::shared_ptr<WeaponItem> m_Weapon;
	SpriteLoader::RequestHolder m_RequestHolder;
};
