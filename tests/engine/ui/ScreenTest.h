#pragma once

#include "engine/core/Scene.h"
#include "engine/frame/Frame.h"
#include "engine/render/Screen.h"
#include "engine/ui/UiRect.h"
#include "tests/support/LogLines.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

#include <string>

// Fixture with a canvas of 1000 by 500 pixels, one per unit, and the elements that a test shows on it.
class ScreenTest : public testing::Test
{
protected:
	void SetUp() override { engine::Screen::SetResolution(1000, 500); }
	void TearDown() override { engine::Scenes::Clear(); }

	// Shows elements, written as in a template file, below a new canvas.
	engine::SceneObject& Show(const std::string& inElements)
	{
		const std::string text = R"(<Object name="Screen"><Canvas/>)" + inElements + "</Object>";
		m_Screen = MakeTemplate("Screen" + std::to_string(++m_Count), text).Instantiate();
		engine::Frame::Run(0.01);
		return *m_Screen;
	}

	template <class T>
	T& Get(const std::string& inPath)
	{
		T* found = m_Screen->Find(inPath)->GetComponent<T>();
		EXPECT_NE(found, nullptr) << inPath;
		return *found;
	}

	// Left, bottom, width and height in pixels.
	engine::Rect PlaceOf(const std::string& inPath)
	{
		const auto corners = Get<engine::UiRect>(inPath).WorldCorners();
		return {corners[0].X, corners[0].Y, corners[2].X - corners[0].X, corners[2].Y - corners[0].Y};
	}

	void ExpectPlace(const std::string& inPath, const engine::Rect& inPlace)
	{
		SCOPED_TRACE(inPath);
		const engine::Rect place = PlaceOf(inPath);
		EXPECT_NEAR(place.X, inPlace.X, 0.01f);
		EXPECT_NEAR(place.Y, inPlace.Y, 0.01f);
		EXPECT_NEAR(place.Width, inPlace.Width, 0.01f);
		EXPECT_NEAR(place.Height, inPlace.Height, 0.01f);
	}

	engine::SceneObject* m_Screen = nullptr;
	static inline int m_Count = 0; // templates are cached by name
};
