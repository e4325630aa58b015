#include "game/menus/loadouts/ItemCell.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Material.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/GlobalAssets.h"
#include "game/menus/format/MenuColors.h"
#include "game/menus/format/MenuPictures.h"
#include "game/settings/options/VideoSettings.h"

#include <algorithm>

void ItemCell::DescribeBase(engine::TypeDescription& outType)
{
	outType.Field("Background", &ItemCell::Background);
	outType.Field("Banner", &ItemCell::Banner);
	outType.Field("Name", &ItemCell::Name);
	outType.Field("IconBig", &ItemCell::IconBig);
	outType.Field("IconSmall", &ItemCell::IconSmall);
	outType.Field("Level", &ItemCell::Level);
	outType.Field("InvertMaterial", &ItemCell::InvertMaterial);
	outType.Field("GlitchMaterial", &ItemCell::GlitchMaterial);
	outType.Field("GlitchInvertMaterial", &ItemCell::GlitchInvertMaterial);
	outType.Field("Border", &ItemCell::Border);
	outType.Field("RarityName", &ItemCell::RarityName);
	outType.Field("StripeImage", &ItemCell::StripeImage);
	outType.Field("IconRarityImage", &ItemCell::IconRarityImage);
}

void ItemCell::ShowBorder(bool inIsShown)
{
	Border->SetActive(inIsShown);
}

void ItemCell::HandleEnabled()
{
	if (_loadIcon)
	{
		StartTask(LoadWithFx());
	}
}

void ItemCell::ChoosePicture(const TokenData& inToken, bool inIsBig)
{
	_icon = inIsBig ? IconBig : IconSmall;
	IconBig->Holder().SetActive(inIsBig);
	IconSmall->Holder().SetActive(!inIsBig);
	_iconImageUrl = inToken.Token->ItemImageUrl;
	_loadIcon = !Holder().IsActive();
}

void ItemCell::FitInto(engine::RawImage& outImage, engine::Vector2 inRoom)
{
	const engine::Vector2 size = outImage.Area().Size();
	if (size.X > 0.0f && size.Y > 0.0f)
	{
		outImage.Area().SetSize(size * std::min(inRoom.X / size.X, inRoom.Y / size.Y));
	}
}

void ItemCell::FitPicture()
{
	engine::SceneObject& picture = _icon->Holder();
	FitInto(*_icon, engine::UiRect::Get(*picture.Parent()).Size() / picture.LocalScale().X);
}

void ItemCell::AppearWithItem()
{
	if (!_loadIcon)
	{
		StartTask(LoadWithFx());
	}
}

void ItemCell::ShowRarity(Rarity inRarity)
{
	if (const GlobalAssets* assets = GlobalAssets::Instance())
	{
		StripeImage->SetSprite(assets->GetStripe(inRarity));
		IconRarityImage->SetSprite(assets->GetIcon(inRarity));
	}
}

void ItemCell::ShowOwned(const TokenData& inToken, bool inIsOwned)
{
	RarityName->SetColor(NewMenus::Utils::GetRarityTextColor(inToken.Rarity));
	if (inIsOwned)
	{
		return;
	}
	StripeImage->Holder().SetActive(false);
	Banner->SetColor({0.0f, 0.0f, 0.0f, 1.0f});
	constexpr float GREY = 162.0f / 255.0f;
	Name->SetColor({GREY, GREY, GREY, 1.0f});
	Name->SetFont("Play-Bold");
}

void ItemCell::OnIconLoaded()
{
	_icon->SetColor(GlobalStrings::WhiteFull);
	StripeImage->SetColor(GlobalStrings::WhiteFull);
}

engine::Task ItemCell::LoadWithFx()
{
	constexpr double MAX_LOAD = 10.0;
	constexpr float MIN_REVEAL = 0.3f;
	const bool isPlain = Settings::VideoSettings::m_Graphics.Value() == Settings::BasicVideoQuality::Low;
	_icon->SetColor(GlobalStrings::ColorTransparent);
	StripeImage->SetColor(GlobalStrings::ColorTransparent);
	if (!isPlain)
	{
		_icon->SetMaterial(IsNotOwned ? GlitchInvertMaterial : GlitchMaterial);
	}
	else if (IsNotOwned)
	{
		_icon->SetMaterial(InvertMaterial);
	}
	const double revealEnd = engine::Time::Now() + static_cast<double>(MIN_REVEAL) +
	                         static_cast<double>(engine::Random::Range(0.0f, MIN_REVEAL));
	const engine::TaskHandle load =
	    StartTask(NewMenus::Utils::LoadItemInternal(_icon, _iconImageUrl, m_RequestHolder, true));
	const double limit = engine::Time::Now() + MAX_LOAD;
	engine::Until isOver([load, limit] { return !load.IsRunning() || engine::Time::Now() > limit; });
	co_await isOver;
	co_await engine::EndOfFrame();
	FitPicture();
	OnIconLoaded();
	if (isPlain)
	{
		co_return;
	}
	engine::Until isRevealed([revealEnd] { return engine::Time::Now() >= revealEnd; });
	co_await isRevealed;
	_icon->SetMaterial(IsNotOwned ? InvertMaterial : nullptr);
}
