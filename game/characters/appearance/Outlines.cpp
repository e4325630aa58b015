#include "game/characters/appearance/Outlines.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "game/characters/appearance/OutlineMesh.h"

#include <algorithm>

using engine::SceneObject;

void NetStateUtils::SetUpOutlineMeshes(const SceneObject& inObject, std::vector<engine::Ref<OutlineMesh>>& outMeshes)
{
	std::erase_if(outMeshes, [](const engine::Ref<OutlineMesh>& inMesh) { return !inMesh; });
	for (OutlineMesh* mesh : inObject.GetComponentsInChildren<OutlineMesh>(true))
	{
		if (std::find(outMeshes.begin(), outMeshes.end(), mesh) == outMeshes.end())
		{
			outMeshes.emplace_back(mesh);
		}
	}
}

void NetStateUtils::DisableOutline(std::vector<engine::Ref<OutlineMesh>>& outRemembered,
                                   const std::vector<engine::Ref<OutlineMesh>>& inAll)
{
	for (const engine::Ref<OutlineMesh>& mesh : inAll)
	{
		if (mesh && mesh->HandleOutline())
		{
			outRemembered.push_back(mesh);
			mesh->SetHandleOutline(false);
		}
	}
}

void NetStateUtils::ActivateOutline(std::vector<engine::Ref<OutlineMesh>>& outRemembered)
{
	for (const engine::Ref<OutlineMesh>& mesh : outRemembered)
	{
		if (mesh)
		{
			mesh->SetHandleOutline(true);
		}
	}
	outRemembered.clear();
}

engine::Task NetStateUtils::HideOutlines(engine::Ref<SceneObject> inBody,
                                         std::vector<engine::Ref<OutlineMesh>>& outRemembered, float inSeconds,
                                         int& ioRun)
{
	const int run = ++ioRun;
	const double end = engine::Time::Now() + inSeconds;
	std::vector<engine::Ref<OutlineMesh>> all;
	while (run == ioRun && inBody && engine::Time::Now() < end)
	{
		SetUpOutlineMeshes(*inBody, all);
		DisableOutline(outRemembered, all);
		co_await engine::NextFrame();
	}
	if (run == ioRun)
	{
		ActivateOutline(outRemembered);
	}
}
