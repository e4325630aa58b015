/*
 * Checks that a ModelScaleAdapter, once a frame has run on a 2436 by 1125 screen, shrinks its
 * model below 0.9 by the same factor across and up.
 */
#include "engine/core/EnumNames.h"
#include "engine/core/Scene.h"
#include "engine/render/Screen.h"
#include "engine/tween/Tween.h"
#include "game/defs/abilities/AbilityType.h"
#include "unused/menus/widgets/ScreenShapes.h"

#include "tests/support/Frames.h"

#include <gtest/gtest.h>

using engine::SceneObject;

TEST(ModelScaleAdapterTest, ModelsAreSmallerOnWidePhones)
{
	engine::Screen::SetResolution(2436, 1125);
	SceneObject& model = SceneObject::Create("Model");
	model.AddComponent<ModelScaleAdapter>();
	RunFrame();
	EXPECT_LT(model.LocalScale().X, 0.9f);
	EXPECT_EQ(model.LocalScale().X, model.LocalScale().Y);
	engine::Scenes::Clear();
}
