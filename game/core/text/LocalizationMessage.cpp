/*
 * Calls "OnLocalize" recursively from each root object of the scenes that the engine lists.
 */
#include "game/core/text/LocalizationMessage.h"

#include "engine/core/Scene.h"

void TextLocalization::SendOnLocalize()
{
	for (const auto& scene : engine::Scenes::All())
	{
		const std::vector<engine::SceneObject*> roots = scene->Roots();
		for (engine::SceneObject* root : roots)
		{
			root->CallRecursively("OnLocalize");
		}
	}
}
