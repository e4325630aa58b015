#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/maths/Shapes.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Material;
class Renderer;
} // namespace engine

class ResourceLoader_Texture;

// On a first-person weapon or hand: gives each material with a field of view of its own a private instance, and updates
// these instances with the values of the player's weapon camera.
class WeaponMaterialFOVSetter final : public engine::Component
{
public:
	struct MaterialHolder
	{
		std::shared_ptr<engine::Material> m_OriginalMaterial;
		std::string m_OriginalShader;
		std::shared_ptr<engine::Material> m_ReplacementMaterial;
		bool m_IsWeapon = false; // also gets the shine effect
	};

	// The glow of an invulnerable player.
	void SetInvulnerability(bool inIsActive);

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

	// --- Not called yet ---
	const std::vector<MaterialHolder>& MaterialsWithFOV() const { return m_MaterialsWithFOV; }

private:
	engine::Task ReplaceWhenTexturesAreLoaded();
	void FindAndReplaceBRDFMaterials();
	static void ReplaceMaterials(engine::Renderer& outRenderer, const std::vector<MaterialHolder>& inHolders);
	static std::shared_ptr<engine::Material> GetReplacementMaterial(const std::shared_ptr<engine::Material>& inMaterial,
	                                                                const std::vector<MaterialHolder>& inHolders);

	void ApplyValuesToMaterials(float inFOVMultiplier, float inZCompress);
	void SwitchShaderToShine(const engine::Color& inColor);
	void SwitchShaderToOriginal();
	static void SetMaterialParameters(engine::Material& outMaterial, const engine::Color& inColor);
	void StopInvulnerabilityNow();

	std::string m_WeaponShineShader = "Shine";
	std::vector<engine::Ref<ResourceLoader_Texture>> m_ResourceLoaders; // if empty: all below the parent

	std::vector<MaterialHolder> m_MaterialsWithFOV;
	bool m_IsWeaponShining = false;
	bool m_IsInvulnerabilityActive = false;
};
