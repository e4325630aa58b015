#include "game/presentation/quality/LODManagerComponent.h"

#include "engine/core/ComponentType.h"
#include "engine/frame/Frame.h"
#include "engine/render/BakedLight.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/LodGroup.h"
#include "engine/render/RenderQuality.h"
#include "engine/render/RenderSettings.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/SystemInformation.h"
#include "game/settings/options/VideoSettings.h"

#include <algorithm>
#include <stdexcept>

using Settings::ShaderQuality;
using Settings::ShadowQuality;
using Settings::TextureQuality;
using Settings::VideoQuality;
using Settings::VideoSettings;

namespace
{
const engine::Registration<LodManager_Wrapper> LOD_MANAGER_REGISTRATION("LodManager_Wrapper");
} // namespace

void LODManagerComponent::HandleCreated()
{
	LODManager::HandleCreated();
	ApplySettings();
	RegisterEvents();
}

void LODManagerComponent::ApplySettings()
{
	SetBasicQualitySettings();
	ShadowsOnValueChanged(VideoSettings::m_Shadows.Value());
	SSAOOnValueChanged(VideoSettings::m_SSAO.Value());
	DOFOnValueChanged(VideoSettings::m_DOF.Value());
	SetUseHDR(true);
}

void LODManagerComponent::SetBasicQualitySettings()
{
	ModelsOnValueChanged(VideoSettings::m_Models.Value());
	ShadersOnValueChanged(VideoSettings::m_Shaders.Value());
	EffectsOnValueChanged(VideoSettings::m_Effects.Value());
	AnisotropyOnValueChanged(VideoSettings::m_Anisotropy.Value());
	VSyncOnValueChanged(VideoSettings::m_Vsync.Value());
	TexturesOnValueChanged(VideoSettings::m_Textures.Value());
}

void LODManagerComponent::RegisterEvents()
{
	VideoSettings::m_Models.OnValueChanged.Add(this, &LODManagerComponent::ModelsOnValueChanged);
	VideoSettings::m_Shaders.OnValueChanged.Add(this, &LODManagerComponent::ShadersOnValueChanged);
	VideoSettings::m_Effects.OnValueChanged.Add(this, &LODManagerComponent::EffectsOnValueChanged);
	VideoSettings::m_Anisotropy.OnValueChanged.Add(this, &LODManagerComponent::AnisotropyOnValueChanged);
	VideoSettings::m_Shadows.OnValueChanged.Add(this, &LODManagerComponent::ShadowsOnValueChanged);
	VideoSettings::m_MotionBlur.OnValueChanged.Add(this, &LODManagerComponent::MotionBlurOnValueChanged);
	VideoSettings::m_SSAO.OnValueChanged.Add(this, &LODManagerComponent::SSAOOnValueChanged);
	VideoSettings::m_DOF.OnValueChanged.Add(this, &LODManagerComponent::DOFOnValueChanged);
	VideoSettings::m_Vsync.OnValueChanged.Add(this, &LODManagerComponent::VSyncOnValueChanged);
	VideoSettings::m_Textures.OnValueChanged.Add(this, &LODManagerComponent::TexturesOnValueChanged);
}

// --- Effect of each setting ---

void LODManagerComponent::ModelsOnValueChanged(VideoQuality inValue)
{
	SetCurrentModelLOD(ConvertVideoQuality(inValue));
	engine::LodGroup::SetBias(GetLODBias(inValue));
	engine::RenderQuality::Current().HasFineMeshes = inValue != VideoQuality::Low;
}

void LODManagerComponent::ShadersOnValueChanged(ShaderQuality inValue)
{
	engine::RenderQuality::Current().UseShaderLevel(
	    std::max(static_cast<int>(inValue), static_cast<int>(ShaderQuality::Low)));
	SetCurrentShaderLOD(ConvertShaderQuality(inValue));
}

void LODManagerComponent::EffectsOnValueChanged(VideoQuality inValue)
{
	engine::RenderQuality::Current().PixelLights = GetPixelLightCount(inValue);
	SetCurrentEffectLOD(ConvertVideoQuality(inValue));
}

void LODManagerComponent::TexturesOnValueChanged(TextureQuality inValue)
{
	engine::RenderQuality::Current().SkippedMips = GetTextureQuality(inValue);
}

void LODManagerComponent::ShadowsOnValueChanged(ShadowQuality inValue)
{
	switch (inValue)
	{
	case ShadowQuality::Off:
	case ShadowQuality::Low:
		engine::RenderQuality::Current().UsePreset(0);
		break;
	case ShadowQuality::Medium:
		engine::RenderQuality::Current().UsePreset(1);
		break;
	case ShadowQuality::High:
		engine::RenderQuality::Current().UsePreset(2);
		break;
	}
	SetBasicQualitySettings();
}

void LODManagerComponent::AnisotropyOnValueChanged(int inValue)
{
	engine::RenderQuality::Current().Anisotropy = inValue < 1 ? 0 : inValue + 1;
}

void LODManagerComponent::SSAOOnValueChanged(bool inValue)
{
	SetUseSSAO(inValue && IsHighQualityBuild());
	engine::RenderQuality::Current().HasOcclusion = UseSSAO();
}

void LODManagerComponent::DOFOnValueChanged(bool inValue)
{
	SetUseDOF(inValue && IsHighQualityBuild());
}

void LODManagerComponent::VSyncOnValueChanged(int inValue)
{
	// Without rendering, the frame rate doesn't depend on this setting.
	if (!NetworkingUtilities::IsServer() && engine::DrawDevice::Current() != nullptr)
	{
		engine::RenderQuality::Current().HasVSync = inValue > 0;
		engine::Frame::SetRate(inValue < 2 ? 60.0 : 30.0);
	}
}

// --- Conversions ---

LODDefs::LOD LODManagerComponent::ConvertVideoQuality(VideoQuality inValue)
{
	if (inValue < VideoQuality::Low || inValue > VideoQuality::Ultra)
	{
		throw std::out_of_range("inValue");
	}
	return static_cast<LODDefs::LOD>(static_cast<int>(inValue) + 1);
}

LODDefs::LOD LODManagerComponent::ConvertShaderQuality(ShaderQuality inValue)
{
	switch (inValue)
	{
	case ShaderQuality::Low:
		return LODDefs::LOD::Low;
	case ShaderQuality::Medium:
		return LODDefs::LOD::Medium;
	case ShaderQuality::High:
		return LODDefs::LOD::High;
	case ShaderQuality::Ultra:
		return LODDefs::LOD::Ultra;
	}
	throw std::out_of_range("inValue");
}

float LODManagerComponent::GetLODBias(VideoQuality inValue)
{
	switch (inValue)
	{
	case VideoQuality::Low:
		return 0.8f;
	case VideoQuality::High:
	case VideoQuality::Ultra:
		return 1.2f;
	default:
		return 1.0f;
	}
}

int LODManagerComponent::GetPixelLightCount(VideoQuality inValue)
{
	switch (inValue)
	{
	case VideoQuality::Medium:
		return 1;
	case VideoQuality::High:
		return 3;
	case VideoQuality::Ultra:
		return 10;
	default:
		return 0;
	}
}

int LODManagerComponent::GetTextureQuality(TextureQuality inValue)
{
	switch (inValue)
	{
	case TextureQuality::Half:
		return 1;
	case TextureQuality::Quarter:
		return 2;
	case TextureQuality::Eighther:
		return 4;
	default:
		return 0;
	}
}

// --- Scene component ---

bool LodManager_Wrapper::IsHighQualityBuild() const
{
	return SystemInformation::IsHighQualityBuild();
}

void LodManager_Wrapper::RemoveDirectionLightmaps()
{
	engine::RenderSettings::HasLightDirections = false;
	if (engine::BakedLight* light = engine::RenderSettings::ChangeBaked())
	{
		std::vector<engine::Lightmap> lightmaps = light->Lightmaps();
		for (engine::Lightmap& lightmap : lightmaps)
		{
			lightmap.Direction = nullptr;
		}
		light->SetLightmaps(std::move(lightmaps));
	}
}
