/*
 * Tests tooltips from two sides: a button that opens one and another that hides it, and the
 * functions that match a trigger's stored fields to the placeholders of a style. Matching keeps
 * the values of fields that are still in use.
 */
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Selectable.h"
#include "game/menus/tooltips/TooltipManager.h"
#include "unused/menus/tooltips/ExtensionMethods.h"

#include "tests/game/menus/TooltipsTest.h"
#include "tests/support/Frames.h"

using namespace engine;
using namespace Tipvane;

TEST_F(TooltipsTest, ButtonOpensATooltipForTenSeconds)
{
	Show(R"(<TooltipManager/>
		<Object name="Ask"><UiRect Anchors="BottomLeft" Pivot="0 0" Position="100 200" Size="60 40"/><Image/>
			<Button><Clicked><Call Target="." Operation="ButtonPressed"/></Clicked></Button><TooltipTrigger tooltipStyle="Bubble"/><TooltipTap/></Object>
		<Object name="Enough"><Button/><HideAllTooltips/></Object>)");
	// The value takes the place of the price field in the style's text, which gives "It costs Ask
	// cash".
	Get<TooltipTrigger>("Ask").SetText("price", "Ask");
	// The first round lets the tooltip run out: it is still there after 9 seconds and gone after
	// 10.5. The second hides it by button after 9, and also shows that a tooltip can be opened
	// again after it ran out.
	for (const bool isClosed : {false, true})
	{
		Get<Button>("Ask").Click();
		RunSeconds(9.0);
		EXPECT_EQ(Seen(), "It costs Ask cash");
		if (isClosed)
		{
			Get<Button>("Enough").Click();
			EXPECT_EQ(Seen(), "");
		}
		RunSeconds(1.5);
		EXPECT_EQ(Seen(), "");
	}
}

TEST(TooltipFieldsTest, FieldsFollowTheStyleAndKeepTheirValues)
{
	const std::string delimiter = TooltipManager::TextFieldDelimiter;
	std::vector<ParameterizedTextField> texts = {{"price", delimiter + "price" + delimiter, "30"},
	                                             {"gone", delimiter + "gone" + delimiter, "?"}};
	// The price occurs twice but stays one field and keeps its 30. The single sign in "100%" must
	// not pair with the next one to make a field called " cash, ". The style no longer has "gone",
	// so it is dropped, and "имя" is added: two fields remain.
	ExtensionMethods::FillParameterizedTextFields(texts, {"%price% of 100% cash, %price% left", "for %имя%"},
	                                              delimiter);
	ASSERT_EQ(texts.size(), 2u);
	EXPECT_EQ(texts[0].value, "30");
	EXPECT_EQ(texts[1].name, "имя");

	const SceneObject& style = *MakeTemplate("Style", R"(<Object name="Style">
		<Object name="Icon"><Image/><DynamicImage placeholderName="%icon%"/></Object>
		<Object name="More"><DynamicSection placeholderName="%more%"/></Object>
	</Object>)")
	                                .Instantiate();
	std::vector<DynamicImageField> images;
	// The section starts out switched on, so the check below shows that filling keeps its state.
	// The images start empty, so "icon" has to come from the style, without its delimiters.
	std::vector<DynamicSectionField> sections = {{"more", true}};
	ExtensionMethods::FillDynamicImageFields(images, style, delimiter);
	ExtensionMethods::FillDynamicSectionFields(sections, style, delimiter);
	ASSERT_EQ(images.size(), 1u);
	EXPECT_EQ(images[0].name, "icon");
	ASSERT_EQ(sections.size(), 1u);
	EXPECT_TRUE(sections[0].isOn);
}
