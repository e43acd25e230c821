namespace Hopreel.Game.Ads;

/// <summary>When an ad of each placement was last shown.</summary>
public sealed class AdvertisementData : BaseData
{
    public bool showAskPopup;
    public List<SAdvertisement> advertisements = [];

    public struct SAdvertisement
    {
        public PlayType playType;
        public int time;
    }
}
