#include "game/characters/appearance/BlendState.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"

#include <algorithm>

void BlendState::Save(const FaceBones& inBones)
{
	m_Positions.resize(std::max(m_Positions.size(), inBones.size()));
	m_Rotations.resize(std::max(m_Rotations.size(), inBones.size()));
	for (std::size_t i = 0; i < inBones.size(); ++i)
	{
		m_Positions[i] = inBones[i]->LocalPosition();
		m_Rotations[i] = inBones[i]->LocalRotation();
	}
}

void BlendState::Load(const FaceBones& outBones) const
{
	if (m_Positions.empty() && m_Rotations.empty())
	{
		engine::Log::Warning("Unsaved transform data!");
		return;
	}
	for (std::size_t i = 0; i < outBones.size(); ++i)
	{
		if (i >= m_Positions.size() || i >= m_Rotations.size())
		{
			engine::Log::Warning("Unsaved bone data!");
		}
		if (i < m_Positions.size())
		{
			outBones[i]->SetLocalPosition(m_Positions[i]);
		}
		if (i < m_Rotations.size())
		{
			outBones[i]->SetLocalRotation(m_Rotations[i]);
		}
	}
}

void BlendState::Blend(const FaceBones& outBones, const BlendState* inPrevious, float inShare) const
{
	if (inPrevious == nullptr || inShare >= 1.0f)
	{
		Load(outBones);
		return;
	}
	const std::size_t count = std::min({outBones.size(), m_Positions.size(), m_Rotations.size(),
	                                    inPrevious->m_Positions.size(), inPrevious->m_Rotations.size()});
	for (std::size_t i = 0; i < count; ++i)
	{
		outBones[i]->SetLocalPosition(engine::Lerp(inPrevious->m_Positions[i], m_Positions[i], inShare));
		outBones[i]->SetLocalRotation(engine::Lerp(inPrevious->m_Rotations[i], m_Rotations[i], inShare));
	}
}
