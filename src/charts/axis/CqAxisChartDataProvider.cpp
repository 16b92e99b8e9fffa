/*
 * Answers questions about groups, sub groups, X and Z values and attributes with constants, as
 * fits a provider that has none of them to offer. The bodies read neither their arguments nor a
 * member, so the order of calls and the index passed make no difference. The counts are zero, so a
 * loop bound by them makes no pass and does not get to the data, null and type answers. Counts and
 * contents go together: a provider that reports entries of a kind has to answer for their contents
 * too.
 */
#include "charts/axis/CqAxisChartDataProvider.h"

// One line each: they read as a table.
// clang-format off

CqAxisChartType CqAxisChartDataProvider::obtainChartTypeForValue(CqChartDataUser*, std::size_t) { return CqAxisChartType::Unknown; }
bool CqAxisChartDataProvider::obtainIsGroupAppliedForValue(CqChartDataUser*, std::size_t) { return false; }
// True here and in the empty check below, whereas the checks for a single group datum further down
// say false: a unique group that does not exist is reported as missing, not as a group without a
// name.
bool CqAxisChartDataProvider::obtainUniqueGroupDataIsNull(CqChartDataUser*, std::size_t) { return true; }
bool CqAxisChartDataProvider::obtainUniqueGroupDataIsEmpty(CqChartDataUser*, std::size_t) { return true; }
std::size_t CqAxisChartDataProvider::obtainUniqueGroupDataCount(CqChartDataUser*) { return 0; }
// Not 0, which would be the first unique group. The result is signed while the count is
// std::size_t, so test the sign before comparing the two: converted to std::size_t, -1 becomes the
// largest value.
int CqAxisChartDataProvider::obtainUniqueGroupDataIndex(CqChartDataUser*, CqIndexPath) { return -1; }
std::string CqAxisChartDataProvider::obtainUniqueGroupData(CqChartDataUser*, std::size_t, bool) { return {}; }
// False is no proof that a datum exists. With a data count of 2 and this answer unchanged, both
// entries would pass as present, with whatever text obtainGroupData() gives for them.
bool CqAxisChartDataProvider::obtainGroupDataIsNull(CqChartDataUser*, CqIndexPath) { return false; }
bool CqAxisChartDataProvider::obtainGroupDataIsEmpty(CqChartDataUser*, CqIndexPath) { return false; }
std::size_t CqAxisChartDataProvider::obtainGroupCount(CqChartDataUser*) { return 0; }
std::size_t CqAxisChartDataProvider::obtainGroupDataCount(CqChartDataUser*, std::size_t) { return 0; }
std::string CqAxisChartDataProvider::obtainGroupLabel(CqChartDataUser*, std::size_t) { return {}; }
std::string CqAxisChartDataProvider::obtainGroupData(CqChartDataUser*, CqIndexPath, bool) { return {}; }
// Fits obtainGroupData(), which hands out text.
CqChartDataType CqAxisChartDataProvider::obtainGroupDataType(CqChartDataUser*, std::size_t) { return CqChartDataType::String; }
CqChartAggregateType CqAxisChartDataProvider::obtainGroupAggregateType(CqChartDataUser*, std::size_t) { return CqChartAggregateType::None; }
// Sub groups get the same answers as groups but are counted on their own, so a provider can report
// groups and leave these at zero.
bool CqAxisChartDataProvider::obtainSubGroupDataIsNull(CqChartDataUser*, CqIndexPath) { return false; }
bool CqAxisChartDataProvider::obtainSubGroupDataIsEmpty(CqChartDataUser*, CqIndexPath) { return false; }
std::size_t CqAxisChartDataProvider::obtainSubGroupCount(CqChartDataUser*) { return 0; }
std::size_t CqAxisChartDataProvider::obtainSubGroupDataCount(CqChartDataUser*, std::size_t) { return 0; }
std::string CqAxisChartDataProvider::obtainSubGroupLabel(CqChartDataUser*, std::size_t) { return {}; }
std::string CqAxisChartDataProvider::obtainSubGroupData(CqChartDataUser*, CqIndexPath, bool) { return {}; }
CqChartDataType CqAxisChartDataProvider::obtainSubGroupDataType(CqChartDataUser*, std::size_t) { return CqChartDataType::String; }
CqChartAggregateType CqAxisChartDataProvider::obtainSubGroupAggregateType(CqChartDataUser*, std::size_t) { return CqChartAggregateType::None; }
double CqAxisChartDataProvider::obtainValueDataOpen(CqChartDataUser*, CqIndexPath) { return 0.0; }
double CqAxisChartDataProvider::obtainRawValueData(CqChartDataUser*, CqIndexPath, bool) { return 0.0; }
// False makes the 0.0 of obtainRawValueData() count as a number and not as a gap. A provider with
// missing values has to report them here, since a zero alone does not tell the two apart.
bool CqAxisChartDataProvider::obtainRawValueDataIsNull(CqChartDataUser*, CqIndexPath, bool) { return false; }
CqChartValueOperation CqAxisChartDataProvider::obtainValueOperation(CqChartDataUser*) { return CqChartValueOperation::Value; }
std::size_t CqAxisChartDataProvider::obtainUniqueXValueCount(CqChartDataUser*) { return 0; }
// A number, whereas the labels of groups, X values and Z values are text.
double CqAxisChartDataProvider::obtainUniqueXValueLabel(CqChartDataUser*, std::size_t) { return 0.0; }
bool CqAxisChartDataProvider::obtainXValueDataIsNull(CqChartDataUser*, CqIndexPath) { return false; }
bool CqAxisChartDataProvider::obtainXValueDataIsEmpty(CqChartDataUser*, CqIndexPath) { return false; }
// Independent of obtainUniqueXValueCount(): raising one of the two leaves the other at zero.
std::size_t CqAxisChartDataProvider::obtainXValueCount(CqChartDataUser*) { return 0; }
std::size_t CqAxisChartDataProvider::obtainXValueDataCount(CqChartDataUser*, std::size_t) { return 0; }
std::string CqAxisChartDataProvider::obtainXValueLabel(CqChartDataUser*, std::size_t) { return {}; }
std::string CqAxisChartDataProvider::obtainXValueData(CqChartDataUser*, CqIndexPath, bool) { return {}; }
CqChartDataType CqAxisChartDataProvider::obtainXValueDataType(CqChartDataUser*, std::size_t) { return CqChartDataType::String; }
CqChartAggregateType CqAxisChartDataProvider::obtainXValueDataAggregateType(CqChartDataUser*, std::size_t) { return CqChartAggregateType::None; }
std::size_t CqAxisChartDataProvider::obtainZValueCount(CqChartDataUser*) { return 0; }
std::size_t CqAxisChartDataProvider::obtainZValueDataCount(CqChartDataUser*, std::size_t) { return 0; }
std::string CqAxisChartDataProvider::obtainZValueLabel(CqChartDataUser*, std::size_t) { return {}; }
// Takes no flag, unlike the group and X versions.
std::string CqAxisChartDataProvider::obtainZValueData(CqChartDataUser*, CqIndexPath) { return {}; }
bool CqAxisChartDataProvider::obtainZValueDataIsNull(CqChartDataUser*, CqIndexPath) { return false; }
// In step with the count of zero, this says no for whatever index. It has to be asked before the
// null checks below: they return false too, which by itself would pass for an attribute with X, Y
// and Z present.
bool CqAxisChartDataProvider::obtainAttributeIsValid(CqChartDataUser*, std::size_t) { return false; }
std::size_t CqAxisChartDataProvider::obtainAttributeCount(CqChartDataUser*) { return 0; }
std::string CqAxisChartDataProvider::obtainAttributeX(CqChartDataUser*, std::size_t, bool) { return {}; }
bool CqAxisChartDataProvider::obtainAttributeXIsNull(CqChartDataUser*, std::size_t) { return false; }
bool CqAxisChartDataProvider::obtainAttributeXIsEmpty(CqChartDataUser*, std::size_t) { return false; }
CqChartDataType CqAxisChartDataProvider::obtainAttributeXDataType(CqChartDataUser*, std::size_t) { return CqChartDataType::String; }
std::string CqAxisChartDataProvider::obtainAttributeY(CqChartDataUser*, std::size_t, bool) { return {}; }
bool CqAxisChartDataProvider::obtainAttributeYIsNull(CqChartDataUser*, std::size_t) { return false; }
std::string CqAxisChartDataProvider::obtainAttributeZ(CqChartDataUser*, std::size_t, bool) { return {}; }
bool CqAxisChartDataProvider::obtainAttributeZIsNull(CqChartDataUser*, std::size_t) { return false; }
std::string CqAxisChartDataProvider::obtainAttributeGroup(CqChartDataUser*, std::size_t, bool) { return {}; }
bool CqAxisChartDataProvider::obtainAttributeGroupIsNull(CqChartDataUser*, std::size_t) { return false; }
bool CqAxisChartDataProvider::obtainAttributeGroupIsEmpty(CqChartDataUser*, std::size_t) { return false; }
std::string CqAxisChartDataProvider::obtainAttributeSubGroup(CqChartDataUser*, std::size_t, bool) { return {}; }
bool CqAxisChartDataProvider::obtainAttributeSubGroupIsNull(CqChartDataUser*, std::size_t) { return false; }
bool CqAxisChartDataProvider::obtainAttributeSubGroupIsEmpty(CqChartDataUser*, std::size_t) { return false; }
// A default path stands for no position here, where obtainUniqueGroupDataIndex() uses -1. The sub
// group and X lookups below answer in the same form, so one check by the caller serves the three.
CqIndexPath CqAxisChartDataProvider::obtainAttributeGroupIndex(CqChartDataUser*, std::size_t) { return {}; }
CqIndexPath CqAxisChartDataProvider::obtainAttributeSubGroupIndex(CqChartDataUser*, std::size_t) { return {}; }
CqIndexPath CqAxisChartDataProvider::obtainAttributeXValueIndexIfString(CqChartDataUser*, std::size_t) { return {}; }
