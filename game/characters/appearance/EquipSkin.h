#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine
{
class Renderer;
}

// Stands on the model of a weapon or an armour and dresses it in one of its skins: data/Weapons/Skins/ROOT_NUMBER.
class EquipSkin final : public engine::Component
{
public:
	static constexpr const char* WeaponsSkins = "Weapons/Skins/";

	static void Describe(engine::TypeDescription& outType);

	// On the first `EquipSkin` at the object or below it. A skin that does not exist is logged and changes nothing.
	static void SetSkinMaterial(engine::SceneObject* inObject, int inSkinID);
	// Keeps the materials and changes their picture only.
	static void SetSkinTexture(engine::SceneObject& inObject, int inSkinID);

private:
	std::string PathOf(int inSkinID) const;
	std::vector<engine::Renderer*> Renderers() const;

	std::string m_RootName; // the family of skins
	std::vector<engine::Ref<engine::Renderer>> m_Renderers;
};
