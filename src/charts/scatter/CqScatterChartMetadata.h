#pragma once

/// How much the records of a scatter chart's last reload have.
struct CqScatterChartMetadata
{
    bool noSizeValues = false;
    unsigned long long groupDataCount = 0;    ///< different groups
    unsigned long long subGroupDataCount = 0; ///< different sub groups
    unsigned long long attributeCount = 0;    ///< records
    unsigned long long dataVolume = 3000;     ///< records that an X axis with numbers shows
};
