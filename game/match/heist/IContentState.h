#pragma once

// Contains a number of bags.
class IContentState
{
public:
	virtual int ContentCount() const = 0;
	virtual void SetContentCount(int inCount) = 0;

protected:
	~IContentState() = default;
};
