#include "game/hud/markers/HealthCellHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"

namespace
{

const engine::Registration<HealthCellHUD> HEALTH_CELL_HUD_REGISTRATION("HealthCellHUD");

} // namespace

void HealthCellHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Slider", &HealthCellHUD::m_Slider);
	outType.Field("m_Image", &HealthCellHUD::m_Image);
}

void HealthCellHUD::SetColor(const engine::Color& inColor)
{
	m_Image->SetColor(inColor);
}

void HealthCellHUD::SetFill(float inPart)
{
	m_Slider->SetFillAmount(inPart);
}

void HealthCellHUD::Activate()
{
	if (!IsActivated())
	{
		Holder().SetActive(true);
		PooledComponent::Activate();
	}
}

void HealthCellHUD::Deactivate(bool inReturnToPool)
{
	if (IsActivated())
	{
		Holder().SetActive(false);
		SetFill(1.0f);
		PooledComponent::Deactivate(inReturnToPool);
	}
}
