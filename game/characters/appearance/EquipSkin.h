#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine
{
class Renderer;
}

// Applies skins to the model of a weapon or an armour. Their files are data/Weapons/Skins/ROOT_NUMBER.
class EquipSkin final : public engine::Component
{
public:
	static constexpr const char* WeaponsSkins = "Weapons/Skins/";

	static void Describe(engine::TypeDescription& outType);

	// Uses the first `EquipSkin` on the object or below it. A missing skin is logged and changes nothing.
	static void SetSkinMaterial(engine::SceneObject* inObject, int inSkinID);

	// --- Not called yet ---
	// Replaces only the texture, on copies of the materials.
	static void SetSkinTexture(engine::SceneObject& inObject, int inSkinID);

private:
	std::string PathOf(int inSkinID) const;
	std::vector<engine::Renderer*> Renderers() const;

	std::string m_RootName; // first part of the skins' file names
	std::vector<engine::Ref<engine::Renderer>> m_Renderers;
};
