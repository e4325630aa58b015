#include "service/calls/Errors.h"

namespace service
{

namespace
{

struct ErrorRow
{
	ErrorCode Code;
	const char* Name;
	int Status;
};

constexpr ErrorRow ERRORS[] = {
    {ErrorCode::InvalidTitleId, "InvalidTitleId", 404},
    {ErrorCode::LinkedAccountAlreadyClaimed, "LinkedAccountAlreadyClaimed", 409},
    {ErrorCode::NameNotAvailable, "NameNotAvailable", 409},
    {ErrorCode::ProfaneDisplayName, "ProfaneDisplayName", 400},
    {ErrorCode::APIRequestsDisabledForTitle, "APIRequestsDisabledForTitle", 403},
    {ErrorCode::TitleDeleted, "TitleDeleted", 410},
    {ErrorCode::BadRequest, "BadRequest", 400},
    {ErrorCode::NotLoggedIn, "NotLoggedIn", 401},
    {ErrorCode::Forbidden, "Forbidden", 403},
    {ErrorCode::NotFound, "NotFound", 404},
    {ErrorCode::NotEnoughMoney, "NotEnoughMoney", 409},
    {ErrorCode::NotConfigured, "NotConfigured", 501},
    {ErrorCode::StorageFailed, "StorageFailed", 500},
};

const ErrorRow& RowOf(ErrorCode inCode)
{
	const ErrorRow* row = ERRORS;
	while (row->Code != inCode && row + 1 != std::end(ERRORS))
	{
		++row;
	}
	return *row;
}

} // namespace

const char* ErrorName(ErrorCode inCode)
{
	return RowOf(inCode).Name;
}

int HttpStatusOf(ErrorCode inCode)
{
	return RowOf(inCode).Status;
}

} // namespace service
