#include "engine/render/LodGroup.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/RunningList.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{
const Registration<LodGroup> LOD_GROUP_REGISTRATION("LodGroup");
RunningList<LodGroup> g_RunningLodGroups;
int g_MaximumLevel = 0;
float g_Bias = 1.0f;
} // namespace

void LodGroup::HandleEnabled()
{
	g_RunningLodGroups.Add(*this);
}

void LodGroup::HandleDisabled()
{
	g_RunningLodGroups.Remove(*this);
	for (const Level& level : m_Levels)
	{
		for (const Ref<Renderer>& renderer : level.Renderers)
		{
			if (renderer)
			{
				renderer->IsHiddenByLevel = false;
			}
		}
	}
}

void LodGroup::Apply(const Camera& inCamera)
{
	for (const LodGroup* group : g_RunningLodGroups.All())
	{
		group->Show(group->LevelFor(inCamera));
	}
}

void LodGroup::ApplyCoarsest()
{
	for (const LodGroup* group : g_RunningLodGroups.All())
	{
		group->Show(static_cast<int>(group->m_Levels.size()) - 1);
	}
}

void LodGroup::Show(int inLevel) const
{
	for (const Level& level : m_Levels)
	{
		for (const Ref<Renderer>& renderer : level.Renderers)
		{
			if (renderer)
			{
				renderer->IsHiddenByLevel = true;
			}
		}
	}
	// After all are hidden, since a renderer may belong to several levels.
	for (std::size_t i = 0; inLevel >= 0 && i < m_Levels[static_cast<std::size_t>(inLevel)].Renderers.size(); ++i)
	{
		if (const Ref<Renderer>& renderer = m_Levels[static_cast<std::size_t>(inLevel)].Renderers[i])
		{
			renderer->IsHiddenByLevel = false;
		}
	}
}

int LodGroup::MaximumLevel()
{
	return g_MaximumLevel;
}

void LodGroup::SetMaximumLevel(int inLevel)
{
	g_MaximumLevel = inLevel;
}

float LodGroup::Bias()
{
	return g_Bias;
}

void LodGroup::SetBias(float inBias)
{
	g_Bias = inBias;
}

int LodGroup::LevelFor(const Camera& inCamera) const
{
	const Vector3 seen = inCamera.WorldToCamera().MultiplyPoint(Holder().Position());
	const float pictureHeight =
	    inCamera.IsOrthographic() ? inCamera.OrthographicSize() * 2.0f
	                              : 2.0f * seen.Length() * std::tan(inCamera.FieldOfView() * 0.5f * DEGREES_TO_RADIANS);
	const float share = m_Size * Holder().WorldScale().Y * g_Bias / std::max(pictureHeight, 1e-4f);
	for (std::size_t i = 0; i < m_Levels.size(); ++i)
	{
		if (share >= m_Levels[i].Height)
		{
			return std::max(static_cast<int>(i), std::min(g_MaximumLevel, static_cast<int>(m_Levels.size()) - 1));
		}
	}
	return -1;
}

void LodGroup::Describe(TypeDescription& outType)
{
	outType.Field("Levels", &LodGroup::m_Levels);
	outType.Field("Size", &LodGroup::m_Size);
}

} // namespace engine
