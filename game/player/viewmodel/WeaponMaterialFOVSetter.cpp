#include "game/player/viewmodel/WeaponMaterialFOVSetter.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Fields.h"
#include "engine/core/SceneObject.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/assets/bundles/ResourceLoaders.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/records/HumanGameData.h"
#include "game/characters/records/PlayerGameData.h"

#include <algorithm>

namespace
{

const engine::Registration<WeaponMaterialFOVSetter> WEAPON_MATERIAL_REGISTRATION("WeaponMaterialFOVSetter");

const engine::PropertyId FOV_PROPERTY("_FOVMultiplier");
const engine::PropertyId Z_COMPRESS_PROPERTY("_ZCompress");
const engine::PropertyId SHINE_COLOR_PROPERTY("_EmmisiveColor");
const engine::PropertyId SHINESS_PROPERTY("_Shiness");
const engine::PropertyId SHINE_TIME_PROPERTY("_TimeMul");
const engine::PropertyId SHINE_DELAY_PROPERTY("_Delay");

} // namespace

void WeaponMaterialFOVSetter::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_WeaponShineShader", &WeaponMaterialFOVSetter::m_WeaponShineShader);
	outType.Field("m_ResourceLoaders", &WeaponMaterialFOVSetter::m_ResourceLoaders);
}

void WeaponMaterialFOVSetter::HandleEnabled()
{
	// The protection begins before the respawn, which puts the weapon away for a moment.
	if (m_IsInvulnerabilityActive)
	{
		SetInvulnerability(true);
	}
}

void WeaponMaterialFOVSetter::HandleStarted()
{
	const engine::SceneObject* parent = Holder().Parent();
	if (m_ResourceLoaders.empty() && parent != nullptr)
	{
		for (ResourceLoader_Texture* loader : parent->GetComponentsInChildren<ResourceLoader_Texture>())
		{
			m_ResourceLoaders.emplace_back(loader);
		}
	}
	StartTask(ReplaceWhenTexturesAreLoaded());
}

engine::Task WeaponMaterialFOVSetter::ReplaceWhenTexturesAreLoaded()
{
	for (std::size_t i = 0; i < m_ResourceLoaders.size(); ++i)
	{
		while (m_ResourceLoaders[i] && !m_ResourceLoaders[i]->IsAllLoaded())
		{
			co_await engine::NextFrame();
		}
	}
	FindAndReplaceBRDFMaterials();
	SetInvulnerability(m_IsInvulnerabilityActive);
}

void WeaponMaterialFOVSetter::FindAndReplaceBRDFMaterials()
{
	for (engine::Renderer* renderer : Holder().GetComponentsInChildren<engine::Renderer>(true))
	{
		for (const std::shared_ptr<engine::Material>& material : renderer->SharedMaterials())
		{
			if (material == nullptr || !material->HasProperty(FOV_PROPERTY) ||
			    GetReplacementMaterial(material, m_MaterialsWithFOV) != material)
			{
				continue;
			}
			m_MaterialsWithFOV.push_back({.m_OriginalMaterial = material,
			                              .m_OriginalShader = material->Shader(),
			                              .m_ReplacementMaterial = std::make_shared<engine::Material>(*material),
			                              .m_IsWeapon = material->GetFloat(FOV_PROPERTY) > 0.0f});
		}
		ReplaceMaterials(*renderer, m_MaterialsWithFOV);
	}
}

void WeaponMaterialFOVSetter::ReplaceMaterials(engine::Renderer& outRenderer,
                                               const std::vector<MaterialHolder>& inHolders)
{
	std::vector<std::shared_ptr<engine::Material>> materials = outRenderer.SharedMaterials();
	for (std::shared_ptr<engine::Material>& material : materials)
	{
		material = GetReplacementMaterial(material, inHolders);
	}
	outRenderer.SetSharedMaterials(std::move(materials));
}

std::shared_ptr<engine::Material>
WeaponMaterialFOVSetter::GetReplacementMaterial(const std::shared_ptr<engine::Material>& inMaterial,
                                                const std::vector<MaterialHolder>& inHolders)
{
	const auto found = std::ranges::find(inHolders, inMaterial, &MaterialHolder::m_OriginalMaterial);
	return found != inHolders.end() ? found->m_ReplacementMaterial : inMaterial;
}

void WeaponMaterialFOVSetter::HandleUpdate()
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	if (player == nullptr)
	{
		return;
	}
	const HumanGameData& human = *player;
	ApplyValuesToMaterials(human.WeaponCameraFOVMultiplier(), human.WeaponCameraZCompress());
	const engine::Color& shine = human.WeaponShineColor();
	if (shine.A > 0.0f && !m_IsWeaponShining)
	{
		SwitchShaderToShine(shine);
	}
	else if (shine.A <= 0.0f && m_IsWeaponShining)
	{
		SwitchShaderToOriginal();
	}
}

void WeaponMaterialFOVSetter::ApplyValuesToMaterials(float inFOVMultiplier, float inZCompress)
{
	for (const MaterialHolder& holder : m_MaterialsWithFOV)
	{
		holder.m_ReplacementMaterial->SetFloat(FOV_PROPERTY, inFOVMultiplier);
		holder.m_ReplacementMaterial->SetFloat(Z_COMPRESS_PROPERTY, inZCompress);
	}
}

void WeaponMaterialFOVSetter::SwitchShaderToShine(const engine::Color& inColor)
{
	for (const MaterialHolder& holder : m_MaterialsWithFOV)
	{
		if (holder.m_IsWeapon)
		{
			holder.m_ReplacementMaterial->SetShader(m_WeaponShineShader);
			SetMaterialParameters(*holder.m_ReplacementMaterial, inColor);
		}
	}
	m_IsWeaponShining = true;
}

void WeaponMaterialFOVSetter::SwitchShaderToOriginal()
{
	for (const MaterialHolder& holder : m_MaterialsWithFOV)
	{
		if (holder.m_IsWeapon)
		{
			holder.m_ReplacementMaterial->SetShader(holder.m_OriginalShader);
		}
	}
	m_IsWeaponShining = false;
}

void WeaponMaterialFOVSetter::SetMaterialParameters(engine::Material& outMaterial, const engine::Color& inColor)
{
	outMaterial.SetColor(SHINE_COLOR_PROPERTY, inColor);
	outMaterial.SetFloat(SHINESS_PROPERTY, 0.5f);
	outMaterial.SetFloat(SHINE_TIME_PROPERTY, 20.0f);
	outMaterial.SetFloat(SHINE_DELAY_PROPERTY, 1.0f);
}

void WeaponMaterialFOVSetter::SetInvulnerability(bool inIsActive)
{
	m_IsInvulnerabilityActive = inIsActive;
	if (!inIsActive && !Holder().IsActive())
	{
		StopInvulnerabilityNow();
		return;
	}
	for (const MaterialHolder& holder : m_MaterialsWithFOV)
	{
		for (const std::shared_ptr<engine::Material>& material :
		     {holder.m_OriginalMaterial, holder.m_ReplacementMaterial})
		{
			if (inIsActive)
			{
				OutlineMesh::StartInvulnerability(*material);
			}
			else
			{
				StartTask(OutlineMesh::StopInvulnerability(material));
			}
		}
	}
}

void WeaponMaterialFOVSetter::StopInvulnerabilityNow()
{
	for (const MaterialHolder& holder : m_MaterialsWithFOV)
	{
		OutlineMesh::StopInvulnerabilityImmediate(*holder.m_OriginalMaterial);
		OutlineMesh::StopInvulnerabilityImmediate(*holder.m_ReplacementMaterial);
	}
}

void WeaponMaterialFOVSetter::HandleDisabled()
{
	if (m_IsWeaponShining)
	{
		SwitchShaderToOriginal();
	}
	StopInvulnerabilityNow();
}
