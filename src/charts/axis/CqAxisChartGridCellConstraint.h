#pragma once

/// What one row or column of a chart's grid may measure. 0 and less: not set.
struct CqAxisChartGridCellConstraint
{
    double minimumVisibleSize = 20.0; ///< what comes out smaller becomes 0
    double minimumSize = -1.0;
    double maximumSize = -1.0;
    /// Of the whole length: what nobody asks room for takes this share, everything
    /// else at most this share.
    double maximumRatio = -1.0;
    /// Figures beside an axis can't be cut. Where a legend leaves them too little, they may take this share, which all
    /// such columns have together.
    double maximumRatioOfFigures = -1.0;
};
