#include "unused/menus/widgets/ScreenShapes.h"

#include "engine/core/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "game/core/scene/ScreenResolutionUtils.h"

namespace
{

const engine::Registration<MMCanvasScalerTool> MM_CANVAS_SCALER_TOOL("MMCanvasScalerTool");
const engine::Registration<CanvasScalerHUD> CANVAS_SCALER_HUD("CanvasScalerHUD");
const engine::Registration<ResolutionAdapter> RESOLUTION_ADAPTER("ResolutionAdapter");
const engine::Registration<CanvasMargingHUD> CANVAS_MARGING_HUD("CanvasMargingHUD");
const engine::Registration<ModelScaleAdapter> MODEL_SCALE_ADAPTER_REGISTRATION("ModelScaleAdapter");

constexpr float WIDE_REFERENCE = 2436.0f;
constexpr float NOTCHED_REFERENCE = 2644.0f;

void SetReferenceWidth(engine::CanvasScaler* outScaler, float inWidth)
{
	if (outScaler != nullptr)
	{
		outScaler->SetReferenceSize({inWidth, outScaler->ReferenceSize().Y});
	}
}

} // namespace

void MMCanvasScalerTool::HandleCreated()
{
	if (ScreenResolutionUtils::IsSuperWide())
	{
		SetReferenceWidth(GetComponent<engine::CanvasScaler>(), WIDE_REFERENCE);
	}
}

void CanvasScalerHUD::HandleCreated()
{
	auto* scaler = GetComponent<engine::CanvasScaler>();
	if (ScreenResolutionUtils::IsSuperWide() && scaler != nullptr)
	{
		ScreenResolutionUtils::SetCanvasScaleToWide(*scaler);
	}
}

void ResolutionAdapter::Describe(engine::TypeDescription& outType)
{
	outType.Field("Canvas", &ResolutionAdapter::Canvas);
}

void ResolutionAdapter::HandleCreated()
{
	if (!ScreenResolutionUtils::IsiPhoneX())
	{
		SetReferenceWidth(Canvas.Get(), ScreenResolutionUtils::GetReferenceWidth());
		return;
	}
	engine::UiRect& area = engine::UiRect::Get(Holder());
	area.SetSizeDelta({-300.0f, -35.0f});
	area.SetAnchoredPosition({0.0f, 17.5f});
	SetReferenceWidth(Canvas.Get(), NOTCHED_REFERENCE);
}

void CanvasMargingHUD::HandleCreated()
{
	if (ScreenResolutionUtils::IsiPhoneX())
	{
		engine::UiRect& area = engine::UiRect::Get(Holder());
		area.SetOffsetMax({-ScreenResolutionUtils::SideMargin, area.OffsetMax().Y});
		area.SetOffsetMin({ScreenResolutionUtils::SideMargin, ScreenResolutionUtils::BottomMargin});
	}
}

void ModelScaleAdapter::HandleStarted()
{
	const float factor = ScreenResolutionUtils::GetModelScaleFactor();
	Holder().SetLocalScale({factor, factor, 1.0f});
}
