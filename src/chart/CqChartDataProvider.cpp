/*
 * Answers each question that a host may leave open, so that a provider has to implement just the
 * three pure virtual functions: the two hooks around a preparation and the number of dimensions.
 * The answers keep no state and say as little as they can: empty texts, zeros, nothing null or
 * generated, no colour and no action. One of them isn't fixed, since the ID of a value asks for
 * its label. Where one question asks whether there is an action and the next one which, the
 * defaults agree, so an override of the first mostly calls for one of the second.
 */
#include "chart/CqChartDataProvider.h"

// Two texts fill the first and the third, and `m_second` stays empty: "a" and "b" give "a", "",
// "b".
CqChartDataProviderHintData::CqChartDataProviderHintData(std::string first, std::string third)
    : m_first(std::move(first)), m_third(std::move(third))
{
}

CqChartDataProviderHintData::CqChartDataProviderHintData(std::string first, std::string second,
                                                         std::string third)
    : m_first(std::move(first)), m_second(std::move(second)), m_third(std::move(third))
{
}

CqChartDataProvider::~CqChartDataProvider() = default;

void CqChartDataProvider::prepareData(CqChartDataUser*) {}

// Dimensions.

std::string CqChartDataProvider::obtainDimensionLabel(CqChartDataUser*, std::size_t)
{
    return {};
}

CqChartDataProviderDimensionSetting CqChartDataProvider::obtainDimensionSetting(CqChartDataUser*, std::size_t)
{
    // The bounds are 0 and 100 here. An override that sets `m_hasFixedRange` sets both of them
    // too, or the axis runs over those.
    return {};
}

std::size_t CqChartDataProvider::obtainDimensionDataCount(CqChartDataUser*, std::size_t)
{
    return 0;
}

CqChartDataType CqChartDataProvider::obtainDimensionDataType(CqChartDataUser*, std::size_t)
{
    return CqChartDataType::String;
}

CqChartAggregateType CqChartDataProvider::obtainDimensionAggregateType(CqChartDataUser*, std::size_t)
{
    return CqChartAggregateType::None;
}

std::string CqChartDataProvider::obtainDimensionData(CqChartDataUser*, CqIndexPath)
{
    return {};
}

std::vector<std::size_t> CqChartDataProvider::obtainDimensionDataAsIndexRange(CqChartDataUser*, double,
                                                                              double)
{
    return {};
}

bool CqChartDataProvider::obtainDimensionDataIsNull(CqChartDataUser*, CqIndexPath)
{
    return false;
}

bool CqChartDataProvider::obtainDimensionDataIsEmpty(CqChartDataUser*, CqIndexPath)
{
    return false;
}

bool CqChartDataProvider::obtainDimensionDataIsGenerated(CqChartDataUser*, CqIndexPath)
{
    return false;
}

double CqChartDataProvider::obtainDimensionDataAsNumber(CqChartDataUser*, CqIndexPath)
{
    // The same number for each path, so categories can't be told apart by it until a provider
    // overrides this.
    return 0.0;
}

double CqChartDataProvider::obtainDimensionDataAsRangeDifference(CqChartDataUser*, CqIndexPath)
{
    return 0.0;
}

std::string CqChartDataProvider::obtainDimensionDataAsDateTime(CqChartDataUser*, double)
{
    return {};
}

// Values.

std::size_t CqChartDataProvider::obtainValueCount(CqChartDataUser*)
{
    return 0;
}

std::string CqChartDataProvider::obtainValueLabel(CqChartDataUser*, std::size_t)
{
    return {};
}

std::string CqChartDataProvider::obtainValueID(CqChartDataUser* user, std::size_t value)
{
    // A virtual call: a host that overrides only the label gets the same text as ID, and the ID
    // changes whenever the label does.
    return obtainValueLabel(user, value);
}

CqChartDataType CqChartDataProvider::obtainValueDataType(CqChartDataUser*, CqIndexPath)
{
    return CqChartDataType::Number;
}

CqChartAggregateType CqChartDataProvider::obtainValueAggregateType(CqChartDataUser*, CqIndexPath)
{
    return CqChartAggregateType::Number5;
}

bool CqChartDataProvider::validateValueData(CqChartDataUser*, CqIndexPath)
{
    // The one yes-or-no question here whose default is yes: without an override, no figure is
    // turned down.
    return true;
}

bool CqChartDataProvider::obtainValueDataIsNull(CqChartDataUser*, CqIndexPath)
{
    return false;
}

bool CqChartDataProvider::obtainValueDataIsEmpty(CqChartDataUser*, CqIndexPath)
{
    return false;
}

bool CqChartDataProvider::obtainValueDataIsGenerated(CqChartDataUser*, CqIndexPath)
{
    return false;
}

double CqChartDataProvider::obtainValueData(CqChartDataUser*, CqIndexPath)
{
    return 0.0;
}

std::string CqChartDataProvider::obtainValueDataString(CqChartDataUser*, CqIndexPath)
{
    return {};
}

bool CqChartDataProvider::obtainValueDataColor(CqChartDataUser*, CqIndexPath, CqColor&)
{
    // `color` stays as the caller passed it, so it holds an answer only after true.
    return false;
}

bool CqChartDataProvider::obtainValueDataColorForGroup(CqChartDataUser*, std::size_t, CqColor&)
{
    return false;
}

// Actions.

bool CqChartDataProvider::obtainDataShouldRightClickAction(CqChartDataUser*, CqChartDataPath*)
{
    return false;
}

void* CqChartDataProvider::obtainDataRightClickContext(CqChartDataUser*, CqChartDataPath*)
{
    return nullptr;
}

bool CqChartDataProvider::obtainDataShouldLeftClickAction(CqChartDataUser*, CqChartDataPath*)
{
    return false;
}

std::function<void()> CqChartDataProvider::obtainDataLeftClickAction(CqChartDataUser*, CqChartDataPath*)
{
    // An empty function, and calling one throws `std::bad_function_call`: who answers true to the
    // question before overrides this as well.
    return {};
}

bool CqChartDataProvider::obtainDataShouldLinkedHighlightAction(CqChartDataUser*, CqChartDataPath*)
{
    return false;
}

CqChartDataPath* CqChartDataProvider::obtainDataLinkedHighlightTargetPath(CqChartDataUser*, CqChartDataPath*,
                                                                          CqChartDataProvider*)
{
    // An override returns a path made with `new`, a fresh one for each call, since the caller
    // deletes it.
    return nullptr;
}

bool CqChartDataProvider::obtainDataShouldShowToolbox(CqChartDataUser*, CqChartDataPath*)
{
    return false;
}

CqChartToolboxMenuContext* CqChartDataProvider::obtainDataToolboxContext(CqChartDataUser*, CqChartDataPath*)
{
    return nullptr;
}

bool CqChartDataProvider::obtainDataShouldDropDownMenu(CqChartDataUser*, CqChartDataPath*)
{
    return false;
}

CqChartToolboxMenuContext* CqChartDataProvider::obtainDataDropDownMenuContext(CqChartDataUser*,
                                                                              CqChartDataPath*)
{
    return nullptr;
}
