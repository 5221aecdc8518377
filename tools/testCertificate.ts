/**
 * A certificate for tests, issued for 127.0.0.1. Virus scanners show programs a similar one in place of a server's own
 * certificate. It was made with `openssl`. Its key needs no protection, because no system trusts the certificate unless it is
 * told to.
 */
export const certificateShownByVirusScanner = {
  key: `-----BEGIN PRIVATE KEY-----
MIGHAgEAMBMGByqGSM49AgEGCCqGSM49AwEHBG0wawIBAQQghyovVABuGbBOdTsM
73WNbp7uJ/Ycq9YC140eZo/ElMihRANCAASYhxhotB7+/ppxm3k9m70YGeuncyAs
/W4aJWc6KYuybmSxGHPkpkAkrr7bGhTWzdrUnu+wq5RsLbbGkyqvztQO
-----END PRIVATE KEY-----`,
  cert: `-----BEGIN CERTIFICATE-----
MIIBUzCB+6ADAgECAgEBMAoGCCqGSM49BAMCMBIxEDAOBgNVBAMMB3NjYW5uZXIw
IBcNMjAwMTAxMDAwMDAwWhgPMjEyMDAxMDEwMDAwMDBaMBIxEDAOBgNVBAMMB3Nj
YW5uZXIwWTATBgcqhkjOPQIBBggqhkjOPQMBBwNCAASYhxhotB7+/ppxm3k9m70Y
GeuncyAs/W4aJWc6KYuybmSxGHPkpkAkrr7bGhTWzdrUnu+wq5RsLbbGkyqvztQO
o0AwPjAPBgNVHREECDAGhwR/AAABMAwGA1UdEwQFMAMBAf8wHQYDVR0OBBYEFNxa
YFcyOFCReFbFihDIzuweSYrgMAoGCCqGSM49BAMCA0cAMEQCIFNOnLd/KNM2OndW
LqFIQrDTRSkl5u8/7VloQ4oh7BvXAiBu8qoF6Wf4VrA0yMTLTejl5TkM03DcKzBM
OpHTu6LBKw==
-----END CERTIFICATE-----`,
};
