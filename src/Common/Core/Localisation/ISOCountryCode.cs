/*
 * Numbers countries by their position in the list, which Language.GetCountryFullName turns into a
 * name by using the member's own name as the text key.
 */
namespace Hopreel.Common.Core.Localisation;

/// <summary>Countries. The game server's records store these numbers, so never change the order. XX is a fictional country of the game.</summary>
public enum ISOCountryCode
{
    /// <summary>
    /// AX is 0 and AF is 1. Removing a code, or inserting one before the end, would shift the
    /// numbers of those after it.
    /// </summary>
    AX, AF, AL, DZ, AS, AD, AO, AI, AQ, AG, AR, AM, AW, AU, AT, AZ, BS, BH, BD, BB, BY, BE, BZ, BJ, BM, BT, BO, BA, BW,
    BV, BR, IO, BN, BG, BF, BI, KH, CM, CA, CV, KY, CF, TD, CL, CN, CX, CC, CO, KM, CD, CG, CK, CR, CI, HR, CU, CY, CZ,
    DK, DJ, DM, DO, EC, EG, SV, GQ, ER, EE, ET, FK, FO, FJ, FI, FR, GF, PF, TF, GA, GM, GE, DE, GH, GI, GR, GL, GD, GP,
    GU, GT, GN, GW, GY, HT, HM, HN, HK, HU, IS, IN, ID, IR, IQ, IE, IL, IT, JM, JP, JO, KZ, KE, KI, KP, KR, KW, KG, LA,
    LV, LB, LS, LR, LY, LI, LT, LU, MO, MK, MG, MW, MY, MV, ML, MT, MH, MQ, MR, MU, YT, MX, FM, MD, MC, MN, MS, MA, MZ,
    MM, NA, NR, NP, NL, AN, NC, NZ, NI, NE, NG, NU, NF, MP, NO, OM, PK, PW, PS, PA, PG, PY, PE, PH, PN, PL, PT, PR, QA,
    RE, RO, RU, RW, SH, KN, LC, PM, VC, WS, SM, ST, SA, SN, CS, SC, SL, SG, SK, SI, SB, SO, ZA, GS, ES, LK, SD, SR, SJ,
    SZ, SE, CH, SY, TW, TJ, TZ, TH, TL, TG, TK, TO, TT, TN, TR, TM, TC, TV, UG, UA, AE, GB, US, UM, UY, UZ, VU, VA, VE,
    /// <summary>
    /// XX also stands in for undefined numbers when a country's name is looked up. A code added
    /// after it leaves the existing numbers unchanged.
    /// </summary>
    VN, VG, VI, WF, EH, YE, ZM, ZW, XX,
}
